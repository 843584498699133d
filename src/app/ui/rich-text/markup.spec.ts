/*
 * Pins down how stored, pasted and plain text is read and written, mostly by sending a string
 * through the reader and back. Markup in the stored form must return unchanged, while foreign
 * markup must settle into that form. The paste filters take and return strings, so they can be
 * tested before a document exists.
 */
import { expect, it, vi } from 'vitest';
import {
  readLines,
  readMarkup,
  withoutOnlyParagraph,
  withoutPictures,
  withWordLists,
  writeMarkup,
} from './markup';
import { fullText, richText } from './schema';

/**
 * Uses the smaller schema, the default of `readMarkup`.
 */
const edited = (html: string) => writeMarkup(readMarkup(html));

// The blank paragraph loses its `<br>` when it is read and gets a new one when it is written. The
// break in "One, line" survives because text follows it.
it.each([
  '<p>One</p><p>Two <strong>bold</strong> <em>and</em> <u>more</u> <s>less</s></p>',
  '<ul><li>A<ol><li>B</li></ol></li><li>C</li></ul>',
  '<ol start="3"><li>Game</li></ol>',
  '<p>One<br>line</p><p><br></p><p>after a gap</p>',
  '<p>See <a href="https://example.test/a" target="_blank" rel="noopener">this</a></p>',
  '<p><img src="/a.png" alt="Pitch" width="80"></p>',
  '',
])('keeps %s', (html) => {
  expect(edited(html)).toBe(html);
});

it.each([
  '<blockquote><p>Pass</p></blockquote><pre>a  b\n c</pre>',
  '<p>Not <span style="color: rgb(199, 33, 31);">now</span></p>',
])('keeps %s in the editor for staff only', (html) => {
  expect(writeMarkup(readMarkup(html, fullText))).toBe(html);
  // One pattern serves both cases: the quote in the first and the coloured `span` in the second
  // have no place in the smaller schema.
  expect(edited(html)).not.toMatch(/blockquote|span/);
});

// The table cases turn on whether a cell has several lines. "Ann, Lee" has two, so each cell
// starts a paragraph of its own. The break after "3" has nothing behind it, so that row stays one
// line, "Ann 3".
it.each([
  ['Words alone', '<p>Words alone</p>'],
  ['One<br /><br />Two', '<p>One<br><br>Two</p>'],
  ['<div>One</div><div><br></div><div>Two</div>', '<p>One</p><p><br></p><p>Two</p>'],
  ['<p>One</p><p>&nbsp;</p><p>Two</p>', '<p>One</p><p><br></p><p>Two</p>'],
  ['<h2>Aim</h2><blockquote>Pass</blockquote>', '<p><strong>Aim</strong></p><p>Pass</p>'],
  [
    '<table><tr><td>Name</td><td>Goals</td></tr><tr><td>Ann</td><td>3</td></tr></table>',
    '<p>Name Goals</p><p>Ann 3</p>',
  ],
  [
    '<table><tr><td><p>Ann<br>Lee</p></td><td><div><p>3</p></div></td></tr></table>',
    '<p>Ann<br>Lee</p><p>3</p>',
  ],
  ['<table><tr><td><p>Ann</p></td><td><div><p>3<br></p></div></td></tr></table>', '<p>Ann 3</p>'],
  ['<span style="font-weight: 700">Now</span>', '<p><strong>Now</strong></p>'],
  ['<b style="font-weight: normal">Copied</b>', '<p>Copied</p>'],
  [
    '<a href="javascript:alert(1)">x</a><img src="/drills/LogoutAction.do" onerror="alert(1)">',
    '<p><a target="_blank" rel="noopener">x</a></p>',
  ],
  ['<p><br></p>', ''],
])('reads %s as %s', (html, expected) => {
  expect(edited(html)).toBe(expected);
});

it('turns the paragraphs that Word makes of a list back into a list', () => {
  const item = (sign: string, text: string) =>
    `<p style="mso-list:l0 level1 lfo1"><span style="mso-list:Ignore">${sign}</span>${text}</p>`;
  // The sign decides the kind of list, so "1." ends the bullets. "Then" stands between the two
  // numbered items, so "2." can't join the first list and opens another that starts at 2.
  const html = `<p>Kit</p>${item('·', 'Cones')}${item('·', 'Bibs')}${item('1.', 'First')}<p>Then</p>${item('2.', 'Next')}`;
  expect(edited(withWordLists(html))).toBe(
    '<p>Kit</p><ul><li>Cones</li><li>Bibs</li></ul><ol><li>First</li></ol><p>Then</p><ol start="2"><li>Next</li></ol>',
  );
});

it('drops pasted pictures, but keeps emojis and what was copied from the editor', () => {
  const notify = vi.fn();
  expect(withoutPictures('<p>Go <img src="a.png" alt="👍"></p>', notify)).toBe('<p>Go 👍</p>');
  // ProseMirror puts `data-pm-slice` on what it copies, and the filter returns such markup
  // untouched.
  const own = '<p data-pm-slice="1 1 []"><img src="/a.png"></p>';
  expect(withoutPictures(own, notify)).toBe(own);
  expect(notify).not.toHaveBeenCalled();
  expect(withoutPictures('<p>Go <img src="a.png" alt="Pitch"></p>', notify)).toBe('<p>Go </p>');
  // Nothing had called `notify` up to the check above, so this one call comes from the picture of
  // the pitch.
  expect(notify).toHaveBeenCalledOnce();
});

it('keeps the lines of a plain text when it is pasted and copied', () => {
  // `\r\n` counts as one break, and the newline at the end is trimmed, so there are three
  // paragraphs and not four.
  const { content } = readLines('A: Ann\r\n\r\nB: Ben\n', richText, []);
  expect(content.content.map(({ textContent }) => textContent)).toEqual(['A: Ann', '', 'B: Ben']);
  expect(readMarkup('<p>One<br>two</p>').textContent).toBe('One\ntwo');
});

it.each([
  ['<p>12 to 16</p>', '12 to 16'],
  ['<p>One</p><p>Two</p>', '<p>One</p><p>Two</p>'],
  ['<ul><li>A</li></ul>', '<ul><li>A</li></ul>'],
])("removes the paragraph's tags from %s only if it is the only one: %s", (markup, text) => {
  // With two paragraphs, taking off the outer tags would leave "One</p><p>Two", so the markup must
  // stay whole.
  expect(withoutOnlyParagraph(markup)).toBe(text);
});
