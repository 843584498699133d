/*
 * Parses the translations of the built app in advance, so that phones don't have to load the
 * parser.
 */
import { globSync, readFileSync, writeFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import { parseTexts } from '../src/app/core/i18n/parse-texts.ts';

const catalogues = join(import.meta.dirname, '../dist/kestrova/browser/assets/i18n');
for (const name of globSync('*.json', { cwd: catalogues })) {
  const file = join(catalogues, name);
  const texts = parseTexts(JSON.parse(readFileSync(file, 'utf8')), basename(name, '.json'));
  writeFileSync(file, JSON.stringify(texts));
}
