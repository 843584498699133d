/** Writes the icon sprite and the type of the icon names from icon-table.ts: `npm run icons`. */
import { readFile, writeFile } from 'node:fs/promises';
import { glyphs, type Glyph } from './draw/glyphs.ts';
import { iconTable } from './icon-table.ts';

const root = new URL('../', import.meta.url);
const weights: Record<string, string> = {
  fas: 'fill',
  far: 'regular',
  fal: 'light',
  fad: 'duotone',
  fab: 'fill',
  ico: 'fill',
};

function ownDrawing({ body = '', line = '', dot = '', solid }: Glyph, style: string): string {
  const filled = weights[style] === 'fill';
  if (filled && solid) return `<path d="${solid}" fill-rule="evenodd"/>`;
  const width = style === 'fal' ? 12 : filled ? 20 : 16;
  const stroke = `stroke="currentColor" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"`;
  const tone =
    style === 'fad' && (body || solid) ? `<path d="${body || solid}" opacity=".2"/>` : '';
  const drawn = [
    body && `<path d="${body}" ${filled ? '' : 'fill="none" '}${stroke}/>`,
    line && `<path d="${line}" fill="none" ${stroke}/>`,
    dot && `<path d="${dot}"/>`,
  ];
  return tone + drawn.filter(Boolean).join('');
}

async function drawing(name: string, file: string): Promise<string> {
  const style = name.slice(0, 3);
  const own = glyphs[file];
  if (own) return ownDrawing(own, style);
  const weight = file.endsWith('-bold') ? 'bold' : weights[style];
  const ending = weight === 'regular' || weight === 'bold' ? '' : `-${weight}`;
  const path = `node_modules/@phosphor-icons/core/assets/${weight}/${file}${ending}.svg`;
  const svg = await readFile(new URL(path, root), 'utf8').catch(() => {
    throw new Error(`${name}: neither the icon set nor draw/glyphs.ts has "${file}"`);
  });
  return svg.replace(/^<svg[^>]*>|<\/svg>\s*$/g, '');
}

const names = Object.keys(iconTable).sort() as (keyof typeof iconTable)[];
const symbols = await Promise.all(
  names.map(
    async (name) =>
      `<symbol id="${name}" viewBox="0 0 256 256">${await drawing(name, iconTable[name])}</symbol>\n`,
  ),
);
// One line for each icon, so that two branches which both add icons merge by themselves.
await writeFile(
  new URL('src/assets/icon/icons.svg', root),
  `<svg xmlns="http://www.w3.org/2000/svg" fill="currentColor">\n${symbols.join('')}</svg>\n`,
);
await writeFile(
  new URL('src/app/frame/icon/icon-name.ts', root),
  `/** Written by \`npm run icons\` from tools/icon-table.ts. */
export type IconName =
${names.map((name) => `  | '${name}'`).join('\n')};

export const sportIcons: readonly string[] = [
${names
  .filter((name) => name.startsWith('ico-'))
  .map((name) => `  '${name}',`)
  .join('\n')}
];
`,
);
console.log(`${names.length} icons`);
