export interface NoteText {
  notes: string;
  /** The text can't be told plainly and is drawn as markup. */
  includesHTML: boolean;
}

/** A note's rich text as plain lines for print, or as markup where plain lines would lose something. */
export function reduceNote(html: string, displayHTML: boolean): NoteText {
  const reduced = html
    .replace(/<p(\s[^>]*)?>/gi, '')
    .replace(/<\/p>/gi, '\n\n')
    .trim()
    .replace(/<br ?\/?>/gi, '\n')
    .replace(/<\/?ul>/gi, '')
    .replace(/<li>/gi, '  \u00b7  ')
    .replace(/<\/li>/gi, '\n')
    .trim()
    .replace(/&rsquo;/gi, "'");
  const page = new DOMParser().parseFromString(reduced, 'text/html');
  const plain = page.documentElement.textContent ?? '';
  if (plain !== reduced && displayHTML) {
    const notes = html
      .replace(/<br ?\/?>/gi, '<br /> ')
      .replace(/&deg;/gi, '°')
      .replaceAll('<br /> <br /> ', '<p>');
    return { notes, includesHTML: true };
  }
  const indented = plain.startsWith('\u00b7') ? `  ${plain}` : plain;
  return { notes: indented.replaceAll('   ', '  '), includesHTML: false };
}
