/*
 * Runs the address checks over lists of accepted and rejected addresses, first as plain functions
 * and finally through a rendered template. An accepted address comes back unchanged and a rejected
 * one as an empty text, so most expectations compare with the input itself. The list of own hosts
 * is module state shared by these tests: it is set before them and reset afterwards.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { provideAddressGate } from './address-gate';
import {
  documentAddress,
  fileAddress,
  isAppAddress,
  linkAddress,
  styleValue,
  takeOwnHosts,
} from './own-addresses';

const main = 'https://main.test';

// Relative addresses resolve against the document, so its origin must be listed; otherwise they
// would count as another site's and pass.
beforeAll(() => takeOwnHosts([location.origin, main, 'https://media.test']));
afterAll(() => takeOwnHosts([location.origin]));

/**
 * Keep "Delete" in this path: the template test searches the markup for that word.
 */
const order = '/drills/User/DeleteAccount.do';

/** Ways to hide a server action in the address of a picture or a video. */
const ORDERS = [
  order,
  `${main}${order}?a=/x.png`,
  `//main.test${order}#x.png`,
  `${main}/viewer/movies/../../${order}?a=/100/a.png`,
  `http://MAIN.test:80${order}`,
  `https://main.test.${order}`,
  `\\drills\\User\\DeleteAccount.do`,
  ` \t/drills/User/Delete\nAccount.do`,
  `/drills/User/DeleteAccount%2edo`,
  `${order};jsessionid=1/x.png`,
  `${order}%3Bx.png`,
  `${order}%253bx.png`,
  `${order}%00.png`,
  `${order}/x.png`,
  `/up/..;${order}%3fx.png`,
  `/up/..%2f..%5Cdrills%2fDelete.png`,
  '/servlet/Delete/x.png',
  '/drills/utils/login.jsp',
  '/drills/users',
  '/AddLogEvent.do/../drills/User/DeleteAccount.do',
  '/upload/users/7/k3f/Delete.do',
  '/upload/users/7/k3f/..%2fDelete',
];

// Example: "%253bx.png" decodes to "%3bx.png", then to ";x.png". The ending fits a picture, but
// ".do" before ";" still counts as an action.
it.each(ORDERS)('loads nothing from %j', (address) => {
  expect(fileAddress(address)).toBe('');
  expect(fileAddress(address, 'page')).toBe(/login.jsp$/.test(address) ? address : '');
  expect(styleValue(`url(${JSON.stringify(address)})`)).toBe('');
});

it.each([
  './assets/gfx/profilePic.png',
  `${main}/viewer/movies/hockey/thumbs/100/H%2021.gif?79`,
  'https://media.test/upload/users/7/k3f/a.PNG?dt=2026-01-02:10',
  '/lent/k3f/match.m3u8',
  'https://media.test/upload/users/7/k3f/match-77',
  '/thumbnail/upload/users/7/k3f/photo-77.jfif',
  'https://club.org/drills/team.do?a=1',
  'data:image/png;base64,AA==',
  'blob:https://main.test/1',
  'capacitor://phone/_capacitor_file_/var/a',
  `${main}/AddLogEvent.do?u=1&p=/drills/Hockey/Passing/x-H21.jsp`,
  `${main}/drills/i/v5/imageProxy.jsp?url=https://stills.test/vi/x/0.jpg`,
])('loads %s', (address) => {
  expect(fileAddress(address)).toBe(address);
  // The accepted url(...) is cut out before the rest is searched for "image", so "data:image/png"
  // does not trip that search.
  expect(styleValue(`url("${address}") center`)).toBe(`url("${address}") center`);
});

it.each([
  [`${order};jsessionid=x/OCB.do`, false],
  [`${order}/../OPS.do;x`, false],
  ['/drills/User/DeleteAccount%252Edo', false],
  ['/servlet/Delete', false],
  ['/drills/OPS.do?id=9', true],
  ['/drills/EditSession.do?seId=9&open=true', true],
  ['/app/drills/Hockey', true],
  ['https://club.org/a.do', true],
  ['mailto:a@b.c', true],
])('allows a link to %s: %s', (address, leads) => {
  // The exceptions must match the whole undecoded path, so ending in "/OCB.do" is not enough.
  expect(linkAddress(address)).toBe(leads ? address : '');
});

it('opens documents with any name, but no pages that a server generates', () => {
  const named = `/lent/k/${encodeURIComponent('Friday; 3/4 pitch')}`;
  expect(documentAddress(named)).toBe(named);
  // A link may open OPS.do, but a document may not. In the second address, ".jsp" before ";"
  // counts despite the ending ".pdf".
  expect(
    ['/drills/OPS.do?id=9', '/drills/iphone/app2010/properties.jsp;a.pdf'].map(documentAddress),
  ).toEqual(['', '']);
});

it.each([
  ['/app/plans/x', true],
  ['/kv/app/../../drills/Delete.do', false],
  ['//club.org/app/x', false],
])('allows %s in the address bar: %s', (address, shows) => {
  // Parsing resolves the dots first: "/kv/app/../../drills/Delete.do" becomes "/drills/Delete.do".
  expect(isAppAddress(address)).toBe(shows);
});

it.each([
  ['rgba(1, 2, 3, 0.5)', true],
  ['linear-gradient(red, blue)', true],
  [`url(${order}`, false],
  [`u\\72l(${order})`, false],
  [`image-set("${order}" 1x)`, false],
  [`url(/a.png), url(${order})`, false],
])('keeps the style %s: %s', (value, keeps) => {
  // What remains after cutting out complete url(...) parts decides: an unclosed "url(", a
  // backslash or "image" empties the value.
  expect(styleValue(value)).toBe(keeps ? value : '');
});

@Component({
  template: `
    <img alt="" [src]="address()" />
    <video [poster]="address()"><source [src]="address()" /></video>
    <svg>
      <image [attr.href]="address()" />
      <use [attr.xlink:href]="address()" />
    </svg>
    <a [href]="address()" [style.background]="'url(' + address() + ')'">x</a>
    <b
      [style.background-image]="'url(' + address() + ')'"
      [style.--x]="'url(' + address() + ')'"
    ></b>
  `,
})
class Page {
  readonly address = signal<unknown>('');
}

// The second case passes an array, which turns into the same text when it is written to an
// attribute.
it.each([[order], [[order]]])('does not let a template load %j', async (address) => {
  TestBed.configureTestingModule({ providers: [provideAddressGate()] });
  const page = TestBed.createComponent(Page);
  const markup = () => (page.nativeElement as HTMLElement).innerHTML;
  page.componentInstance.address.set('/a.png');
  await page.whenStable();
  // One match for each binding in the template, so a new binding changes this number.
  expect(markup().match(/a\.png/g)).toHaveLength(9);
  page.componentInstance.address.set(address);
  await page.whenStable();
  expect(markup()).not.toMatch(/Delete|a\.png/);
});
