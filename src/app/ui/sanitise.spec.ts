import { Component, Sanitizer } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { takeOwnHosts } from '../core/http/own-addresses';
import { SafePipe } from './pipes/safe.pipe';
import { sanitiseHtml } from './sanitise';
import { TextSanitizer } from './text-sanitizer';

const media = 'https://media.kestrova.test';

/** Markup that users may write, and what is left of it. */
const samples = [
  ['Rondo <A to B> for <girls>, x<y', 'Rondo &lt;A to B> for &lt;girls>, x&lt;y'],
  ['<p class="x" onclick="a()" style="top:0">Hi<script>a()</script></p>', '<p>Hi</p>'],
  ['<a href="javascript:a()">x</a>', '<a>x</a>'],
  ['<a href="java&#10;script:a()">x</a>', '<a>x</a>'],
  [
    '<a href="https://club.org" target="_system">x</a>',
    '<a href="https://club.org" target="_system" rel="noopener">x</a>',
  ],
  ['<a href="mailto:a@b.c">x</a>', '<a href="mailto:a@b.c">x</a>'],
  [
    '<a href="tel:+44123">x</a> <a href="sms:+44123?body=Late">y</a>',
    '<a href="tel:+44123">x</a> <a href="sms:+44123?body=Late">y</a>',
  ],
  ['<img src="/a.png" onerror="a()"><img src="data:image/svg+xml,x">', '<img src="/a.png"><img>'],
  ['<iframe src="https://club.org"></iframe><form><input><b>x</b></form>', '<b>x</b>'],
  ['<svg><style><img src=x onerror=a()></style></svg><style>p{}</style>', '<img>'],
  [`<img src="${media}/u/1/b.jpg?82">`, `<img src="${media}/u/1/b.jpg?82">`],
  ['<img src="/drills/LogoutAction.do">', '<img>'],
  ['<img src="/drills/LogoutAction.do?x=.png">', '<img>'],
  ['<img src="/drills/LogoutAction.do;x.png">', '<img>'],
  ['<img src="/drills/LogoutAction.do%3bx.png">', '<img>'],
  ['<img src="/drills/LogoutAction.do/x.png">', '<img>'],
  ['<img src="/drills/&#76;ogoutAction&#46;do">', '<img>'],
  [
    '<img src="https://club.org/team.png">',
    '<img src="https://club.org/team.png" referrerpolicy="no-referrer">',
  ],
  ['<a href="/drills/MyStuff/DeleteSession.do?seId=1">x</a>', '<a>x</a>'],
  ['<a href="/drills/LogoutAction%2Edo;jsessionid=1">x</a>', '<a>x</a>'],
  ['<a href="/drills/User/DeleteAccount.do;jsessionid=x/OCB.do">x</a>', '<a>x</a>'],
  ['<a href="/drills/OPS.do?id=9">x</a>', '<a href="/drills/OPS.do?id=9">x</a>'],
  ['<a href="/app/drills/Hockey">x</a>', '<a href="/app/drills/Hockey">x</a>'],
  ['<img srcset="/drills/LogoutAction.do 1x" alt="x">', '<img alt="x">'],
  ['<video poster="/drills/LogoutAction.do"></video><audio src="/a.do"></audio>', ''],
  ['<table background="/drills/LogoutAction.do"></table>', '<table></table>'],
  ['<b style="background:url(/drills/LogoutAction.do)">x</b>', '<b>x</b>'],
  ['<b style="color: rgb(255, 255, 255)">x</b>', '<b>x</b>'],
  ['<b style="color: rgb(199, 33, 31)">x</b>', '<b style="color: rgb(199, 33, 31)">x</b>'],
];

beforeAll(() => takeOwnHosts([location.origin, media]));
afterAll(() => takeOwnHosts([location.origin]));

it.each(samples)('cleans %s', (markup, clean) => {
  expect(sanitiseHtml(markup)).toBe(clean);
});

@Component({
  imports: [SafePipe],
  template: `
    <div [innerHTML]="text"></div>
    <div [innerHTML]="text | safe: 'html'"></div>
  `,
})
class Page {
  text = samples.map(([markup]) => `<section>${markup}</section>`).join('');
}

it('cleans bound text with and without the pipe in the same way', async () => {
  TestBed.configureTestingModule({
    providers: [{ provide: Sanitizer, useExisting: TextSanitizer }],
  });
  const page = TestBed.createComponent(Page);
  await page.whenStable();
  const [bound, piped] = (page.nativeElement as HTMLElement).children;
  expect(bound.innerHTML).toBe(piped.innerHTML);
  expect(bound.innerHTML).not.toMatch(/\.do(?!\?id=9)|script|style(?!="color: )/);
});
