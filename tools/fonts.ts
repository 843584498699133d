/**
 * Creates the reduced fonts: `npm run fonts`. Printed plans get the four styles with all European
 * alphabets, in src/assets/fonts. The sample pictures get one with English letters only. The font's
 * licence does not allow a changed copy to keep its name, so they are renamed.
 */
import { readFile, writeFile } from 'node:fs/promises';
import subsetFont from 'subset-font';

const OWN_NAME = 'Lato';
/** Must have the same length, because it overwrites the old name. */
const NEW_NAME = 'Oval';

const faces = {
  normal: 'lato-medium',
  bold: 'lato-bold',
  italic: 'lato-medium-italic',
  bolditalic: 'lato-bold-italic',
};

/** First and last code points: Latin with all accents, Greek, Cyrillic, punctuation. */
const ranges = [
  [0x20, 0x7e],
  [0xa0, 0x17f],
  [0x18f, 0x192],
  [0x1c4, 0x1cc],
  [0x1e4, 0x1ef],
  [0x1fa, 0x1ff],
  [0x218, 0x21b],
  [0x259, 0x259],
  [0x300, 0x30c],
  [0x386, 0x3ce],
  [0x400, 0x45f],
  [0x490, 0x493],
  [0x1e02, 0x1e03],
  [0x1e0a, 0x1e0b],
  [0x1e1e, 0x1e1f],
  [0x1e40, 0x1e41],
  [0x1e56, 0x1e57],
  [0x1e60, 0x1e61],
  [0x1e6a, 0x1e6b],
  [0x1e80, 0x1e85],
  [0x1e9e, 0x1e9e],
  [0x1ef2, 0x1ef3],
  [0x2010, 0x2026],
  [0x2030, 0x203a],
] as const;
const signs = '€₂²³™←→↑↓×≤≥≈≠−✓';

const letters =
  ranges
    .flatMap(([first, last]) => Array.from({ length: last - first + 1 }, (_, at) => first + at))
    .map((code) => String.fromCodePoint(code))
    .join('') + signs;

/** Only the letters that English needs, because every picture contains a copy of this font. */
const plainLetters = letters.slice(0, 0x7f - 0x20) + '–’';

for (const [face, source] of Object.entries(faces)) {
  const whole = `lato-font/fonts/${source}/${source}.woff2`;
  await cutFont(whole, letters, `src/assets/fonts/print-${face}.woff`);
}
await cutFont(
  '@fontsource/lato/files/lato-latin-700-normal.woff2',
  plainLetters,
  'local-server/pictures/letters.woff2',
);

async function cutFont(source: string, characters: string, target: string): Promise<void> {
  const whole = await readFile(new URL(`../node_modules/${source}`, import.meta.url));
  const cut = await subsetFont(whole, characters, { targetFormat: 'sfnt', noHinting: true });
  rename(cut);
  const targetFormat = target.endsWith('2') ? 'woff2' : 'woff';
  const packed = await subsetFont(cut, characters, { targetFormat, noHinting: true });
  await writeFile(new URL(`../${target}`, import.meta.url), packed);
  console.log(target, packed.length);
}

/** Replaces the font's name in its `name` table. The licence text stays unchanged. */
function rename(font: Buffer): void {
  const names = tableOf(font, 'name');
  const texts = names.start + font.readUInt16BE(names.start + 4);
  for (let index = 0; index < font.readUInt16BE(names.start + 2); index++) {
    const record = names.start + 6 + index * 12;
    const kind = font.readUInt16BE(record + 6);
    if (kind === 0 || (kind > 6 && kind < 16)) continue;
    const start = texts + font.readUInt16BE(record + 10);
    const text = font.subarray(start, start + font.readUInt16BE(record + 8));
    for (const encoding of ['latin1', 'utf16le'] as const) {
      const [old, fresh] = [OWN_NAME, NEW_NAME].map((name) => {
        const bytes = Buffer.from(name, encoding);
        return encoding === 'latin1' ? bytes : bytes.swap16();
      });
      for (let at = text.indexOf(old); at >= 0; at = text.indexOf(old)) fresh.copy(text, at);
    }
  }
  const head = tableOf(font, 'head');
  font.writeUInt32BE(0, head.start + 8);
  font.writeUInt32BE(sum(font.subarray(names.start, names.end)), names.entry + 4);
  font.writeUInt32BE((0xb1b0afba - sum(font)) >>> 0, head.start + 8);
}

function tableOf(font: Buffer, tag: string): { entry: number; start: number; end: number } {
  for (let entry = 12; ; entry += 16) {
    if (font.toString('latin1', entry, entry + 4) !== tag) continue;
    const start = font.readUInt32BE(entry + 8);
    return { entry, start, end: start + Math.ceil(font.readUInt32BE(entry + 12) / 4) * 4 };
  }
}

/** Returns the checksum that the font format requires: the sum of all 32-bit words. */
function sum(bytes: Buffer): number {
  let total = 0;
  for (let at = 0; at + 4 <= bytes.length; at += 4) total = (total + bytes.readUInt32BE(at)) >>> 0;
  return total;
}
