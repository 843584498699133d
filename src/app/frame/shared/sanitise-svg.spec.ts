import { readFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import { sanitiseSvg } from './sanitise-svg';

it('lets a foreign drawing draw and do nothing else', () => {
  const hostile = readFileSync('local-server/samples/animations/hostile.svg', 'utf8');
  const drawing = sanitiseSvg(hostile.slice(hostile.indexOf('<svg')));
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

it('keeps what makes the drawing', () => {
  const drawing = sanitiseSvg(
    '<svg viewBox="0 0 6 4"><path id="i1" d="M0 0" style="stroke: red; position: fixed"/><image href="/drills/ball.png"/></svg>',
  );
  expect(drawing?.getAttribute('viewBox')).toBe('0 0 6 4');
  const path = drawing?.querySelector('#i1');
  expect([path?.getAttribute('d'), path?.getAttribute('stroke')]).toEqual(['M0 0', 'red']);
  expect(drawing?.querySelector('image')?.getAttribute('href')).toBe('/drills/ball.png');
});
