import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';

const APP = join(import.meta.dirname, '../../dist/kestrova/browser');

/** Returns the name of the built script that contains a text. */
export const scriptWith = (text: string): string =>
  readdirSync(APP).find(
    (name) => name.endsWith('.js') && readFileSync(join(APP, name), 'utf8').includes(text),
  )!;
