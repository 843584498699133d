import { colour, element, middle, svg, drawText } from './svg.ts';

/** Breaks a text into at most `most` lines of about `letters` characters. */
function lines(text: string, letters: number, most: number): string[] {
  // Starts with an empty line that the first word fills, so an empty title still gives one line.
  const found: string[] = [''];
  for (const word of text.replace(/[-_]+/g, ' ').trim().split(/\s+/)) {
    const last = found[found.length - 1];
    // Using >= leaves room for the space between words. With 10 letters, "u12_passing-drill"
    // breaks after "u12", since 3 + 7 letters and a space make 11. Longer words are cut.
    if (last && last.length + word.length >= letters) found.push(word.slice(0, letters));
    else found[found.length - 1] = `${last} ${word}`.trim().slice(0, letters);
  }
  // The mark is added to the last line kept, which may thus exceed the limit by two characters.
  return found.length > most ? [...found.slice(0, most - 1), `${found[most - 1]} …`] : found;
}

/**
 * Draws a placeholder with the name of an uploaded video, or of a photo that browsers can't show.
 */
export function drawUploadCard(title: string, width: number, height: number): string {
  const [x, y] = [width / 2, height / 2];
  // One hundredth of the shorter side. At 640 by 360 it is 3.6, and a line holds 35 letters.
  const unit = Math.min(width, height) / 100;
  const name = lines(title, Math.max(10, Math.floor(width / unit / 5)), 2);
  const rings = [26, 19, 9].map((radius, index) =>
    element('circle', {
      cx: x,
      cy: y - 8 * unit,
      r: radius * unit,
      fill: index === 2 ? colour.brand : 'none',
      stroke: index === 2 ? undefined : colour.brand,
      'stroke-width': unit * (index ? 1 : 2),
      opacity: index ? 0.8 : 0.5,
    }),
  );
  return svg(
    width,
    height,
    element('rect', { width, height, fill: colour.bar }) +
      rings.join('') +
      name
        .map((line, index) =>
          drawText(line, x, y + (30 + index * 8) * unit, 6.5 * unit, middle(colour.white)),
        )
        .join(''),
  );
}

/** Draws a placeholder for the first page of a document, with its name. */
export function drawDocumentPage(title: string, kind: string): string {
  const name = lines(title, 22, 3);
  // Rows begin 14 units below the last baseline of the name. One line of name gives 64 and 19
  // rows, three give 100 and 16.
  const top = 46 + name.length * 18;
  // Every sixth row is short, like the end of a paragraph. The other widths vary by a formula
  // instead of chance, so the same title gives the same picture.
  const rows = Array.from({ length: Math.floor((280 - top) / 11) }, (_, index) =>
    element('rect', {
      x: 18,
      y: top + index * 11,
      width: index % 6 === 5 ? 96 : 174 - ((index * 37) % 23),
      height: 4,
      rx: 2,
      fill: colour.line,
    }),
  );
  return svg(
    630,
    891,
    element('rect', { width: 210, height: 297, fill: colour.white }) +
      element('rect', { x: 18, y: 16, width: 30, height: 13, rx: 2, fill: colour.brandDeep }) +
      drawText(kind, 33, 25.5, 8, middle(colour.white)) +
      name.map((line, at) => drawText(line, 18, 50 + at * 18, 15)).join('') +
      rows.join(''),
    '0 0 210 297',
  );
}
