import { readFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import { routes } from './app.routes';

const nginx = readFileSync('docs/nginx.conf', 'utf8');
const [, ownAddresses] = /location ~ (\S+) \{\s*rewrite \^ \/index\.html/.exec(nginx)!;
// Some routes match several first words by a function.
const paths = ['welcome', 'logged-out/login', ...routes.map(({ path }) => path)];

it.each(paths.filter((path) => path !== undefined && path !== '**'))(
  'the web server answers /%s with the app',
  (path) => expect(`/${path}`).toMatch(new RegExp(ownAddresses)),
);
