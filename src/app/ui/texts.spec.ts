import { TestBed } from '@angular/core/testing';
import { describe, expect, it } from 'vitest';
import { keepLoneSigns } from '../core/general-utils.service';
import { SETTINGS } from '../core/settings';
import { anchorMe } from './links';
import { isFramed, SafePipe } from './pipes/safe.pipe';
import { readMarkup, writeMarkup } from './rich-text/markup';
import { sanitiseHtml } from './sanitise';
import {
  capitalizeWords,
  categoryTitle,
  cleanNumbersFromTitle,
  cleanText,
  inCapitals,
  sanitiseText,
  htmlToText,
  sketchTitle,
} from './texts';

it.each([
  ['123 Passing', 'Passing', 'Passing Drills'],
  ['123 Passing Drills', 'Passing Drills', 'Passing Drills'],
  ['1234 Ball Skills', '1234 Ball Skills', '1234 Ball Skills'],
  ['12 Shooting', '12 Shooting', '12 Shooting Drills'],
  ['012 In pairs', 'In pairs', 'In pairs Drills'],
  ['100 m starts', '100 m starts', '100 m starts Drills'],
  [undefined, '', ''],
])('titles the category "%s"', (text, title, category) => {
  expect(cleanNumbersFromTitle(text)).toBe(title);
  expect(categoryTitle(text)).toBe(category);
});

it.each([
  ['the art of defending', 'The Art of Defending'],
  ['THE END', 'THE END'],
  ['on  AND off iPhone', 'On  and Off IPhone'],
  ['sprint 100 m in <10 s', 'Sprint 100 m in <10 s'],
  [undefined, ''],
])('capitalizes "%s"', (text, title) => {
  expect(capitalizeWords(text)).toBe(title);
});

it.each([
  ['Write to J.Doe-1@mail.club.org now', 'Write to <em>...link in profile...</em> now'],
  ['Write to help@KESTROVA.test', 'Write to help@KESTROVA.test'],
  [
    `<a href="mailto:jo@club.org" class='x'>jo@club.org</a> <a title=jo@club.org href=mailto:help@kestrova.test>us</a>`,
    `<a class='x'><em>...link in profile...</em></a> <a href=mailto:help@kestrova.test>us</a>`,
  ],
  ['When A<B mail="jo@club.org"', 'When A<B'],
  [
    '<img alt="jo@club.org" src="/pitch@2x.png"> <img jo@club.org',
    '<img src="/pitch@2x.png"> <img <em>...link in profile...</em>',
  ],
  ['<p>&nbsp;&nbsp;</p><P><br></P><p> </p><p>Go</p>', '<p>Go</p>'],
  ['<p>A</p><p><br></p><p>B</p><p><br></p>', '<p>A</p><p><br></p><p>B</p>'],
  ['&lt;li&gt;One \\&quot;two\\&amp;quot;&amp;NBSP;&nbsp;', '<li>One "two"  '],
  ['What?s on for the batsmanship? Ready?set', "What's on for the battership? Ready?set"],
  ['What?s this: https://films.test/v?si=batsman', "What's this: https://films.test/v?si=batsman"],
  ['films.test/v?sport=1 is John?s', "films.test/v?sport=1 is John's"],
  [
    '<a href="/drills/batsmen?sport=1">Batsmen?s</a>',
    `<a href="/drills/batsmen?sport=1">Batters's</a>`,
  ],
])('tidies "%s"', (text, tidy) => {
  expect(cleanText(text, 'kestrova')).toBe(tidy);
});

// As people type them, and as the editor stores them.
it.each([
  ['100 m sprint start', '100 m sprint start'],
  ['3*10 reps', '3*10 reps'],
  ['A<B', 'A&lt;B'],
  ['<10 s', '&lt;10 s'],
  ['5 &amp; 6 year olds', '5 &amp; 6 year olds'],
  ['**important**', '**important**', 'important'],
  ["U12's", "U12's"],
  ['first\nsecond', 'first<br>second', 'first second'],
  ['<p>3 * 10</p><ul><li>A</li><li>B</li></ul>C', undefined, '3 * 10 A B C'],
])('keeps what is written in "%s"', (text, whole = text, line = whole) => {
  expect(sanitiseHtml(cleanText(text, 'kestrova'))).toBe(whole);
  expect(sanitiseText(text)).toBe(line);
  expect(htmlToText(sanitiseText(text))).toBe(htmlToText(line));
  if (!text.startsWith('<p>')) expect(writeMarkup(readMarkup(text))).toBe(`<p>${whole}</p>`);
});

it.each(['a=b ', '<a x=', '<A>', 'a@', 'a.', '<', '&lt;p&gt;', '<p> ', ' '])(
  'tidies one long text of "%s" about as quickly as many short ones',
  (part) => {
    const timeFor = (texts: number, parts: number) => {
      const started = performance.now();
      for (let text = 0; text < texts; text++) {
        cleanText(part.repeat(parts), 'kestrova');
        sanitiseText(part.repeat(parts));
      }
      return performance.now() - started;
    };
    const short = timeFor(100, 200);
    // The time for a bad pattern grows with the square of the length: it would be 100 times longer.
    expect(timeFor(1, 20_000)).toBeLessThan(20 * short + 500);
  },
);

it.each([
  ['Press when A<B moves', 'Press when A&lt;B moves'],
  ['Warm-up <girls> <b class="x">at 5</b><br/>', 'Warm-up &lt;girls> <b class="x">at 5</b><br/>'],
  ['<![if !a]>1<![endif]><?xml:a b="c" /><![A', '<![if !a]>1<![endif]><?xml:a b="c" />&lt;![A'],
  ['</p> <!-- <girls> --> <', '</p> <!-- &lt;girls> --> &lt;'],
  ['Rondo <A to B>, <B> to <c>', 'Rondo &lt;A to B>, &lt;B> to &lt;c>'],
  ['<P>A<br> <B>bold</B> <td nowrap>', '<P>A<br> <B>bold</B> <td nowrap>'],
  ['<Sub on> <a href=/x>link</a>', '&lt;Sub on> <a href=/x>link</a>'],
])('escapes every "<" in "%s" that is not markup', (text, escaped) => {
  expect(keepLoneSigns(text)).toBe(escaped);
});

it.each([
  ['Caf&eacute; T&amp;C', 'CAFÉ T&AMP;C'],
  ['&#60;b>&lt;ü', '&LT;B>&LT;Ü'],
  [undefined, ''],
])('writes "%s" in capitals', (title, capitals) => {
  expect(inCapitals(title)).toBe(capitals);
});

it.each([
  ['3 < 4', '3 &lt; 4'],
  ['&lt;p&gt;<b>Two</b>&nbsp;*lines*&lt;/p&gt;\nof Batsmen &Amp; co', 'Two lines of Batters & co'],
  ['AUDIO DESCRIPTION ON Go', 'Go'],
  ['<p><br></p>', ''],
  ['', ''],
  [undefined, undefined],
])('makes plain text of "%s"', (text, plain) => {
  expect(sanitiseText(text)).toBe(plain);
});

it.each([
  ['Press', 'Three against two in the middle', 'Press'],
  ['Autosave 12', 'short', 'Untitled'],
  ['Autosave 12', '<p>Three against two in the middle</p>', 'Three against two in...'],
  ['Autosave 12', 'Press when A&lt;B moves on', 'Press when A<B moves...'],
  ['My Autosave', undefined, 'Untitled'],
])('titles the drawing "%s"', (title, description, shown) => {
  expect(sketchTitle(title, description)).toBe(shown);
});

describe('links', () => {
  const link = (href: string, text: string) => `<a href="${href}" target="_system">${text}</a>`;

  it.each([
    ['See club.org/a!', undefined, `See ${link('https://club.org/a', 'club.org/a')}!`],
    ['to a@club.org', undefined, `to ${link('mailto:a@club.org', 'a@club.org')}`],
    ['at 10.0.0.1:80/x', undefined, `at ${link('https://10.0.0.1:80/x', '10.0.0.1:80/x')}`],
    [
      'http://club.org/?a=1&amp;b=a-long-way',
      undefined,
      link('http://club.org/?a=1&amp;b=a-long-way', 'http://club.org/?a=1&amp;b=a-...'),
    ],
    ['<a href="/x"><b>club.org</b></a>', undefined, '<a href="/x"><b>club.org</b></a>'],
    ['one\ntwo', 'andFormat', 'one<br>two'],
    ['a_b4r_b_b4r_', 'b4r', 'a|b_b4r_'],
    [
      `${location.origin}/drills/User/DeleteAccount.do`,
      undefined,
      `${location.origin}/drills/User/DeleteAccount.do`,
    ],
    ['', undefined, ''],
  ])('makes links in "%s"', (text, mode, linked) => {
    expect(anchorMe(text, mode)).toBe(linked);
  });
});

describe('frames', () => {
  it.each([
    ['https://films.test/embed/1', true],
    ['http://films.test/embed/1', false],
    ['https://films.test.evil.org/', false],
    ['https://evil.org/?films.test', false],
    ['javascript:a()', false],
  ])('shows %s in a frame: %s', (address, framed) => {
    expect(isFramed(address, ['films.test'])).toBe(framed);
  });

  it('refuses other hosts and other kinds of values', () => {
    TestBed.configureTestingModule({
      providers: [SafePipe, { provide: SETTINGS, useValue: { framedHosts: [] } }],
    });
    const pipe = TestBed.inject(SafePipe);
    expect(() => pipe.transform('a()', 'script' as 'html')).toThrow(
      'Invalid safe type specified: script',
    );
    expect(pipe.transform('https://films.test/', 'resourceUrl')).toBeNull();
  });
});
