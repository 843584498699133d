import { readFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import { sanitiseSvg } from './sanitise-svg';

const hosts = ['https://main.test', 'https://media.test'];
const clean = (inside: string) => sanitiseSvg(`<svg viewBox="0 0 6 4">${inside}</svg>`, hosts);

const pixel = 'data:image/png;base64,AA==';

it.each([
  ['shapes and texts', '<g id="line" transform="scale(2)"><path d="M0 0H1"></path></g>'],
  ['gradients', '<linearGradient id="a"></linearGradient><rect fill="url(#a)"></rect>'],
  ['copies', '<circle id="i1" r="1"></circle><use href="#i1"></use>'],
  ['pictures of its own', `<image id="btPlay" href="${pixel}"></image>`],
  ['pictures of our hosts', '<image href="https://media.test/up/a.png"></image>'],
])('keeps %s', (_, inside) => {
  expect(clean(inside)?.innerHTML).toBe(inside);
  expect(clean(inside)?.getAttribute('viewBox')).toBe('0 0 6 4');
});

it.each([
  ['scripts', '<script>alert(1)</script>', ''],
  ['handlers', '<g onclick="play()" onload="alert(1)"></g>', '<g></g>'],
  ['links', '<a xlink:href="javascript:alert(1)"><path></path></a>', '<path></path>'],
  [
    'other pages',
    '<foreignObject><iframe src="https://x.test"></iframe></foreignObject><g></g>',
    '<g></g>',
  ],
  [
    'late changes',
    '<path id="a"></path><set href="#a" attributeName="href" to="javascript:alert(1)"></set>',
    '<path id="a"></path>',
  ],
  ['style sheets', '<style>* { display: none }</style><g class="card"></g>', '<g></g>'],
  ['places outside', '<g style="position: fixed; fill: red"></g>', '<g fill="red"></g>'],
  [
    'loaded looks',
    '<path fill="url(https://x.test/a)" stroke="image-set(\'/b\')"></path>',
    '<path></path>',
  ],
  ['copies of other files', '<use href="https://main.test/a.svg#b"></use>', '<use></use>'],
  ['foreign pictures', '<image href="//x.test/a.png"></image>', '<image></image>'],
  ['orders to the server', '<image href="/drills/Delete.do?id=1"></image>', '<image></image>'],
  ['hidden orders', '<image href="/drills/Delete.do;a.png"></image>', '<image></image>'],
  [
    'copies of copies',
    '<g id="a"><use href="#b"></use></g><g id="b"></g><use href="#a"></use>',
    '<g id="a"><use href="#b"></use></g><g id="b"></g>',
  ],
])('drops %s', (_, inside, left) => {
  expect(clean(inside)?.innerHTML).toBe(left);
});

it('looks for pictures without a host on the first one, and finds no drawing in other files', () => {
  const picture = clean('<image xlink:href="/up/a.png"/>')?.querySelector('image');
  expect(picture?.getAttribute('href')).toBe('https://main.test/up/a.png');
  expect(sanitiseSvg('<p>Not found</p>', hosts)).toBeUndefined();
});

it('keeps the shapes of a hostile drawing and nothing else', () => {
  const hostile = readFileSync('local-server/viewer/sample-animations/hostile.svg', 'utf8');
  const drawing = sanitiseSvg(hostile.slice(hostile.indexOf('<svg')), hosts);
  const elements = [...(drawing?.querySelectorAll('*') ?? [])];
  const tags = new Set(elements.map(({ localName }) => localName));
  expect([...tags].sort()).toEqual(
    'circle defs image linearGradient rect stop text use'.split(' ').sort(),
  );
  const attributes = [drawing as Element, ...elements].flatMap((element) => [
    ...element.attributes,
  ]);
  const names = attributes.map(({ name }) => name);
  expect(names.filter((name) => /^on|style|target/.test(name))).toEqual([]);
  const addresses = attributes.filter(({ value }) => /:|url|\//.test(value)).map((a) => a.value);
  expect(addresses).toEqual([
    'url(#grass)',
    expect.stringMatching(/^data:image\/svg\+xml;base64,/),
  ]);
});
