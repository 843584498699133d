import { TestBed } from '@angular/core/testing';
import { afterEach, expect, it, vi } from 'vitest';
import { UserActionService } from '../account/user-action.service';
import { AnalyticsService } from '../core/analytics.service';
import type { ContentItem } from './content-item';
import { VIEWER_SECTIONS } from './sections';
import { ViewerTracking } from './viewer-tracking';

afterEach(() => vi.restoreAllMocks());

it.each([
  ['/drills/answers/Hockey/Skills/Push-52001.jsp', '/app/answers/Hockey/Skills/Push-52001.jsp'],
  [
    '/drills/answers/Support/Plans/Print-52101.jsp',
    '/app/helpCenter/Support/Plans/Print-52101.jsp',
  ],
])(
  'puts the address of the shown question "%s" into the address bar',
  async (pageName, address) => {
    const replace = vi.spyOn(history, 'replaceState').mockReturnValue();
    const trackPageView = vi.fn();
    TestBed.configureTestingModule({
      providers: [
        ViewerTracking,
        { provide: AnalyticsService, useValue: { trackPageView } },
        { provide: UserActionService, useValue: {} },
        { provide: VIEWER_SECTIONS, useValue: { openers: {} } },
      ],
    });
    const content: ContentItem[] = [{ contentType: 'QUESTION', content: { pageName } }];
    const moreProps = { inAnswers: true };
    const tracking = TestBed.inject(ViewerTracking);
    await tracking.follow({ index: 0, content, pageContent: content, moreProps });
    expect(replace.mock.calls.map(([, , shown]) => shown)).toEqual([address]);
    expect(trackPageView).not.toHaveBeenCalled();
  },
);
