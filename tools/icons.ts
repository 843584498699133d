/** Creates the icon sprite and the type of all icon names from icon-table.ts: `npm run icons`. */
import { writeFile } from 'node:fs/promises';
import { drawIcon, type Weight } from './draw/icon.ts';
import { iconTable } from './icon-table.ts';

const root = new URL('../', import.meta.url);
const weights: Record<string, Weight> = {
  fas: 'fill',
  far: 'regular',
  fal: 'light',
  fad: 'duotone',
  fab: 'fill',
  ico: 'fill',
};

const names = Object.keys(iconTable).sort() as (keyof typeof iconTable)[];
const symbols = await Promise.all(
  names.map(
    async (name) =>
      `<symbol id="${name}" viewBox="0 0 256 256">${await drawIcon(iconTable[name], weights[name.slice(0, 3)])}</symbol>\n`,
  ),
);
// Each icon has its own line, so that Git can merge branches that both add icons.
await writeFile(
  new URL('src/assets/icon/icons.svg', root),
  `<svg xmlns="http://www.w3.org/2000/svg" fill="currentColor">\n${symbols.join('')}</svg>\n`,
);
await writeFile(
  new URL('src/app/ui/icon/icon-name.ts', root),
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
