import { expect, it } from 'vitest';
import { readMarkup, withoutOnlyParagraph, withWordLists, writeMarkup } from './markup';
import { fullText } from './schema';

const edited = (html: string) => writeMarkup(readMarkup(html));

it.each([
  '<p>One</p><p>Two <strong>bold</strong> <em>and</em> <u>more</u> <s>less</s></p>',
  '<ul><li>A<ol><li>B</li></ol></li><li>C</li></ul>',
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
  expect(edited(html)).not.toMatch(/blockquote|span/);
});

it.each([
  ['Words alone', '<p>Words alone</p>'],
  ['One<br /><br />Two', '<p>One<br><br>Two</p>'],
  ['<div>One</div><div><br></div><div>Two</div>', '<p>One</p><p><br></p><p>Two</p>'],
  ['<h2>Aim</h2><blockquote>Pass</blockquote>', '<p>Aim</p><p>Pass</p>'],
  [
    '<table><tr><td>Name</td><td>Goals</td></tr><tr><td>Ann</td><td>3</td></tr></table>',
    '<p>Name Goals</p><p>Ann 3</p>',
  ],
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
  const item = (sign: string, words: string) =>
    `<p style="mso-list:l0 level1 lfo1"><span style="mso-list:Ignore">${sign}</span>${words}</p>`;
  const html = `<p>Kit</p>${item('·', 'Cones')}${item('·', 'Bibs')}${item('1.', 'First')}`;
  expect(edited(withWordLists(html))).toBe(
    '<p>Kit</p><ul><li>Cones</li><li>Bibs</li></ul><ol><li>First</li></ol>',
  );
});

it.each([
  ['<p>12 to 16</p>', '12 to 16'],
  ['<p>One</p><p>Two</p>', '<p>One</p><p>Two</p>'],
  ['<ul><li>A</li></ul>', '<ul><li>A</li></ul>'],
])("removes the paragraph's tags from %s only if it is the only one: %s", (markup, words) => {
  expect(withoutOnlyParagraph(markup)).toBe(words);
});
