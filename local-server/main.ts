import { join } from 'node:path';
import { UnusableRecords } from './records-file.ts';
import { startLocalServer } from './server.ts';

const root = join(import.meta.dirname, '..');
const port = Number(process.env['PORT'] ?? 4000);
const data = process.env['DATA'] ?? join(root, 'local-data', 'records.db');

const address = process.env['ADDRESS'];
const app = join(root, 'dist/kestrova/browser');
const pages = process.env['PAGES']?.split(',');

const server = await startLocalServer({ port, data, address, pages, app }).catch((error) => {
  const isTaken = error.code === 'EADDRINUSE';
  if (!isTaken && !(error instanceof UnusableRecords)) throw error;
  console.error(isTaken ? `Port ${port} is in use. Choose another one with PORT.` : error.message);
  process.exit(1);
});

console.log(`
  Kestrova is at ${server.origin}

  Sign in as            to see
  coach@kestrova.test       a coach with three sports
  colleague@kestrova.test   a second coach
  newcomer@kestrova.test    a first visit
  introduced@kestrova.test  forty days here, and every prompt still to come
  staff@kestrova.test       an administrator
  class@kestrova.test       a school class with pupil profiles

  The password of all is "practice". Switches for testing: ${server.origin}/local/
`);

for (const signal of ['SIGINT', 'SIGTERM']) {
  process.on(signal, () => void server.close().then(() => process.exit(0)));
}
