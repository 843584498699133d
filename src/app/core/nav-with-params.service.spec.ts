import { Location } from '@angular/common';
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { expect, it, vi } from 'vitest';
import { NavWithParamsService } from './nav-with-params.service';

it.each([
  // The content viewer has changed the browser's address without telling the router.
  ['the shown item', undefined, '/kv/app/drills/second.jsp?profile=2'],
  ['a page that is still opening', { extractedUrl: '/app/plans?a=1' }, '/app/plans?profile=2'],
])('opens a profile over %s', (_, opening, address) => {
  const navigateForward = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      { provide: NavController, useValue: { navigateForward } },
      { provide: Location, useValue: { path: () => '/kv/app/drills/second.jsp?dt=1' } },
      {
        provide: Router,
        useValue: { url: '/app/drills/first.jsp', currentNavigation: () => opening },
      },
    ],
  });
  TestBed.inject(NavWithParamsService).doNav({ profile: 2 });
  expect(navigateForward.mock.calls[0][0]).toBe(address);
});
