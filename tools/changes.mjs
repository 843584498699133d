import { readdirSync, statSync } from 'node:fs';
import { join } from 'node:path';

/** When anything in a folder was last changed, in epoch ms. */
export function newestChange(folder) {
  return readdirSync(folder, { withFileTypes: true }).reduce((newest, entry) => {
    const place = join(folder, entry.name);
    const changed = entry.isDirectory() ? newestChange(place) : statSync(place).mtimeMs;
    return Math.max(newest, changed);
  }, 0);
}
