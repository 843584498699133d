/*
 * Copies the built app into the phone apps. Their pages can't load settings from a server, so these
 * come from `src/settings.phone.json`, or from a running server whose address is given as an
 * argument.
 */
import { execFileSync } from 'node:child_process';
import { cp, readFile, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { mendPlugins } from './phone-plugins.ts';
import { phonePolicy, withPolicy } from './phone-policy.ts';

const root = join(import.meta.dirname, '..');
const page = join(root, 'dist/phone');
const server = process.argv[2]?.replace(/\/$/, '');

const settings = server
  ? { mainServer: server, ...(await settingsOf(server)) }
  : JSON.parse(await readFile(join(root, 'src/settings.phone.json'), 'utf8'));
await rm(page, { recursive: true, force: true });
// Only web servers use the compressed copies.
const isNeeded = (file: string) => !file.endsWith('.br');
await cp(join(root, 'dist/kestrova/browser'), page, { recursive: true, filter: isNeeded });
await writeFile(join(page, 'settings.json'), JSON.stringify(settings));
const start = join(page, 'index.html');
await writeFile(start, withPolicy(await readFile(start, 'utf8'), phonePolicy(settings)));
await mendPlugins(join(root, 'node_modules'));
const capacitor = join(root, 'node_modules/@capacitor/cli/bin/capacitor');
const env = { ...process.env, MAIN_SERVER: settings.mainServer };
execFileSync(process.execPath, [capacitor, 'sync'], { cwd: root, stdio: 'inherit', env });
console.log(`\nBoth phone apps hold the new build; their main server is ${settings.mainServer}`);

async function settingsOf(address: string): Promise<object> {
  const reply = await fetch(`${address}/settings.json`);
  if (!reply.ok) throw new Error(`${address} names no settings: ${reply.status}`);
  return reply.json();
}
