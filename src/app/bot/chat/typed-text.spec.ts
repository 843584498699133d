/*
 * Checks that TypedText shows valid partial markup while typing and the full markup at the end,
 * and that a changed link renders only its own block again.
 */
import { expect, it } from 'vitest';
import { ALL, TypedText } from './typed-text';

const SOURCES = [
  '<p>One <b>two</b> 🙋🏻</p>',
  '<ol><li>three</li><li><a href="x">four</a></li></ol>',
];

it('types a text letter by letter until it is complete', () => {
  const host = document.createElement('div');
  const text = new TypedText(host);
  text.update(SOURCES, (markup) => markup);
  // Rounded down to 5 letters: "One " takes four and "t" the fifth.
  text.typeUpTo(5.7);
  expect(host.innerHTML).toBe('<div translate="no"><p>One <b>t</b></p></div>');
  for (let letters = 6; letters < 30; letters++) {
    text.typeUpTo(letters);
    // Matches a high surrogate without its low half, which is a split emoji.
    expect(host.textContent).not.toMatch(/[\uD800-\uDBFF](?![\uDC00-\uDFFF])/);
  }
  text.typeUpTo(ALL);
  expect(host.innerHTML).toBe(SOURCES.map((markup) => `<div>${markup}</div>`).join(''));
});

it('when a link changes, renders only its block again, up to the typed letter', () => {
  const host = document.createElement('div');
  const text = new TypedText(host);
  text.update(SOURCES, (markup) => markup);
  // The first block has 12 UTF-16 units and "three" has 5, so typing stops just before the link.
  text.typeUpTo(17);
  const [first] = host.querySelectorAll('p');
  text.update(SOURCES, (markup) => markup.replace('four', 'bad link'));
  expect([host.querySelector('p') === first, host.querySelector('a')]).toEqual([true, null]);
  text.typeUpTo(ALL);
  expect(host.querySelector('a')?.textContent).toBe('bad link');
});
