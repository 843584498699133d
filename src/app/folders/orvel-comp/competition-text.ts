/** Instagram accounts to mention: ours, a partner's and the camera maker's. */
export type CompetitionAccounts = readonly [string, string, string];

export interface TextPart {
  text: string;
  bold?: boolean;
}

/** Returns the text that a club sends to its members, as paragraphs of plain and bold parts. */
export function competitionText(
  accounts: CompetitionAccounts | undefined,
  club: string,
): TextPart[][] {
  if (!accounts) return [];
  const [own, partner, maker] = accounts.map((name) => ({ text: `@${name}`, bold: true }));
  const plain = (text: string): TextPart => ({ text });
  return [
    [plain('WIN an Orvel camera for the club! ')],
    [
      plain('All you need to do is follow '),
      own,
      plain(', '),
      partner,
      plain(' and '),
      maker,
      plain(' on Instagram. '),
    ],
    [
      plain('Then tag '),
      { text: `@${club}`, bold: true },
      plain(' in the '),
      own,
      plain(' pre-season posts!'),
    ],
  ];
}

/** Returns the text without formatting, for the clipboard. */
export function plainText(paragraphs: TextPart[][]): string {
  return paragraphs
    .flat()
    .map(({ text }) => text)
    .join('');
}
