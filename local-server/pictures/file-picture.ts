import { colour, element, escapeXml, fonts } from './svg.ts';

/** Breaks words into at most so many lines of about that many letters. */
function lines(text: string, letters: number, most: number): string[] {
  const found: string[] = [''];
  for (const word of text.replace(/[-_]+/g, ' ').trim().split(/\s+/)) {
    const last = found[found.length - 1];
    if (last && last.length + word.length >= letters) found.push(word.slice(0, letters));
    else found[found.length - 1] = `${last} ${word}`.trim().slice(0, letters);
  }
  return found.length > most ? [...found.slice(0, most - 1), `${found[most - 1]} …`] : found;
}

const text = (words: string, x: number, y: number, size: number, fill: string, anchor = 'start') =>
  element(
    'text',
    {
      x,
      y,
      fill,
      'font-family': fonts,
      'font-weight': 700,
      'font-size': size,
      'text-anchor': anchor,
    },
    escapeXml(words),
  );

/** Stands for the still of a film that nobody has watched here: its name behind a lens. */
export function drawFilmCard(title: string, width: number, height: number): string {
  const middle = [width / 2, height / 2];
  const unit = Math.min(width, height) / 100;
  const words = lines(title, Math.max(10, Math.floor(width / unit / 5)), 2);
  const rings = [26, 19, 9].map((radius, index) =>
    element('circle', {
      cx: middle[0],
      cy: middle[1] - 8 * unit,
      r: radius * unit,
      fill: index === 2 ? colour.brand : 'none',
      stroke: index === 2 ? undefined : colour.brand,
      'stroke-width': unit * (index ? 1 : 2),
      opacity: index ? 0.8 : 0.5,
    }),
  );
  return element(
    'svg',
    { xmlns: 'http://www.w3.org/2000/svg', viewBox: `0 0 ${width} ${height}`, width, height },
    element('rect', { width, height, fill: colour.bar }) +
      rings.join('') +
      words
        .map((line, index) =>
          text(
            line,
            middle[0],
            middle[1] + (30 + index * 8) * unit,
            6.5 * unit,
            colour.white,
            'middle',
          ),
        )
        .join(''),
  );
}

/** The first page of a document, as far as its name tells it. */
export function drawDocumentPage(title: string, kind: string): string {
  const words = lines(title, 22, 3);
  const top = 46 + words.length * 18;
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
  return element(
    'svg',
    { xmlns: 'http://www.w3.org/2000/svg', viewBox: '0 0 210 297', width: 630, height: 891 },
    element('rect', { width: 210, height: 297, fill: colour.white }) +
      element('rect', { x: 18, y: 16, width: 30, height: 13, rx: 2, fill: colour.brandDeep }) +
      text(kind, 33, 25.5, 8, colour.white, 'middle') +
      words.map((line, index) => text(line, 18, 50 + index * 18, 15, colour.ink)).join('') +
      rows.join(''),
  );
}
