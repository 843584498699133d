import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { afterEach, beforeEach, expect, it } from 'vitest';
import type { StackName } from '../../ui/detail-stack';
import type { MoreProps } from '../content-item';
import { canReturnToList } from './openers';
import { ReturnToListService } from './return-to-list.service';

const STACKS: StackName[] = [
  'newsfeedNav',
  'rightFolderNav',
  'rightSideNav',
  'rightSideNavFave',
  'rightSideNavCom',
];

/** Calls in order, such as "rightSideNav popToRoot" or "/app/plans". */
let done: string[];
let url: string;

beforeEach(() => {
  done = [];
  url = '/app/answers/found/2';
  for (const name of STACKS) {
    const stack = document.createElement('ion-nav');
    stack.className = name;
    const note = (method: string) => () => done.push(`${name} ${method}`);
    const checkVisibility = () => true;
    const methods = { pop: note('pop'), popToRoot: note('popToRoot') };
    document.body.append(Object.assign(stack, { ...methods, checkVisibility }));
  }
  const navigateBack = (address: string) => done.push(address);
  TestBed.configureTestingModule({
    providers: [
      { provide: NavController, useValue: { navigateBack } },
      {
        provide: Router,
        useValue: {
          get url() {
            return url;
          },
        },
      },
    ],
  });
});
afterEach(() => document.body.replaceChildren());

it.each<[string, MoreProps, string]>([
  ['the feed', { fromNewsfeed: true }, 'newsfeedNav'],
  ['the sessions of the week', { fromNewsfeed: true, isSOW: true }, 'newsfeedNav'],
  ['a plan of the week opened from its slide', { isSOW: true }, 'newsfeedNav'],
  ['an activity', { fromActivity: true }, 'newsfeedNav'],
  ['a folder', { fromFolders: true }, 'rightFolderNav'],
  ['the favourites', { fromFavourites: true }, 'rightSideNavFave'],
  ['the community', { fromCommunity: true, urlSketch: true }, 'rightSideNavCom'],
  ['a search', { fromSearch: true }, 'rightSideNav'],
  ['a search of own plans', { fromSearch: true, fromMyPlanSearch: true }, 'rightSideNav'],
])('returns from an item to %s on its stack', (_, props, stack) => {
  expect(canReturnToList(props)).toBe(true);
  const page = document.querySelector(`.${stack}`)!.appendChild(document.createElement('p'));
  TestBed.inject(ReturnToListService).leave(props);
  TestBed.inject(ReturnToListService).stepBack(props, page);
  expect(done).toEqual([`${stack} popToRoot`, `${stack} pop`]);
});

it.each<[string, MoreProps, string]>([
  ['category', { parentFolder: 'drills/Hockey/passing' }, '/app/drills/Hockey/passing'],
  ['library of plans', { inPlans: true }, '/app/plans'],
  ['forum', { inAnswers: true }, '/app/answers'],
])('returns from an item to the address of its %s', (_, props, address) => {
  expect(canReturnToList(props)).toBe(true);
  TestBed.inject(ReturnToListService).leave(props);
  TestBed.inject(ReturnToListService).stepBack(props, document.body);
  expect(done).toEqual([address, address]);
});

it('returns to the help centre from every question that was opened there', () => {
  url = '/app/helpCenter/found/2';
  TestBed.inject(ReturnToListService).leave({ inAnswers: true });
  expect(done).toEqual(['/app/helpCenter']);
});

it.each<[string, MoreProps | undefined]>([
  ['related content', { fromRelated: true }],
  ['what the assistant found', { fromRelated: true, fromAssistant: true }],
  ['the enlarged clipboard', { fromClipboard: true }],
  ['attachments, profiles and hubs', { inMediaBrowser: true, sportHub: true }],
  ['a category without an address', { parentFolder: '' }],
  ['no viewer', undefined],
])('offers no way back from %s', (_, props) => {
  expect(canReturnToList(props)).toBe(false);
});
