export interface NoteText {
  notes: string;
  /** Plain lines would lose something, so the text is drawn as markup. */
  includesHTML: boolean;
}

/**
 * Turns a note's rich text into plain lines for print, or keeps the markup if plain lines would
 * lose something.
 */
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
