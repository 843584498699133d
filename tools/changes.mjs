import { readdirSync, statSync } from 'node:fs';
import { join } from 'node:path';

/** Returns the time of the last change to any file in a folder, in epoch ms. */
export function newestChange(folder) {
  return readdirSync(folder, { withFileTypes: true }).reduce((newest, entry) => {
    const place = join(folder, entry.name);
    const changed = entry.isDirectory() ? newestChange(place) : statSync(place).mtimeMs;
    return Math.max(newest, changed);
  }, 0);
}
