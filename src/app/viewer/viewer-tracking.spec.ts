import { TestBed } from '@angular/core/testing';
import { expect, it, vi } from 'vitest';
import { AnalyticsService } from '../core/analytics.service';
import { UserActionService } from '../account/user-action.service';
import { VIEWER_SECTIONS } from './sections';
import { ViewerTracking } from './viewer-tracking';

it.each([
  ['closes the column that it leaves', '<i></i><b></b>', 1],
  ['leaves the column to the viewer that has come meanwhile', '<i></i><b></b><b></b>', 0],
])('%s', async (_, pages, closed) => {
  const setChildRoot = vi.fn();
  class Column {
    setChildRoot = setChildRoot;
  }
  TestBed.configureTestingModule({
    providers: [
      Column,
      ViewerTracking,
      { provide: AnalyticsService, useValue: {} },
      { provide: UserActionService, useValue: {} },
      {
        provide: VIEWER_SECTIONS,
        useValue: { openers: { fromFolders: () => Promise.resolve(Column) } },
      },
    ],
  });
  const stack = document.createElement('div');
  stack.innerHTML = pages;
  await TestBed.inject(ViewerTracking).leaveColumn({ fromFolders: true }, stack.children[1]);
  expect(setChildRoot).toHaveBeenCalledTimes(closed);
});
