/*
 * Checks how `find` sorts the server's replies and failures into a plan, "gone" or undefined,
 * where undefined means that the answer says nothing about the plan.
 */
import { TestBed } from '@angular/core/testing';
import { of, throwError } from 'rxjs';
import { expect, it } from 'vitest';
import { AlertService } from '../core/alert.service';
import { ApiService } from '../core/api.service';
import { LoadingOverlayService } from '../core/loading-overlay.service';
import { defaultSettings, SETTINGS } from '../core/settings';
import { ToastService } from '../core/toast.service';
import { PlanLoaderService } from './plan-loader.service';

/**
 * The titles are null here but absent from the expected plan. `toEqual` ignores undefined
 * properties but not null ones, so reading must have removed the nulls.
 */
const PLAN = '{"sessionEntityId":5,"sections":[{"title":null,"practices":[{"title":null}]}]}';

it.each([
  { reply: PLAN, found: { sessionEntityId: 5, sections: [{ practices: [{}] }] } },
  { reply: 'planner error', found: 'gone' },
  { reply: '', found: undefined },
  { reply: '<html>Welcome to our hotel</html>', found: undefined },
  { failure: 403, found: 'gone' },
  { failure: 404, found: 'gone' },
  { failure: 500, found: undefined },
  { failure: 'ENV-01', found: undefined },
])('reads the reply "$reply" or the failure $failure as $found', async (sample) => {
  const { reply, failure, found } = sample;
  // The failure itself is thrown, without an error object around it, because `find` compares what
  // it catches directly with 403 and 404.
  const getKvText = () => (failure ? throwError(() => failure) : of(reply));
  TestBed.configureTestingModule({
    providers: [
      { provide: ApiService, useValue: { getKvText } },
      { provide: SETTINGS, useValue: defaultSettings },
      ...[AlertService, LoadingOverlayService, ToastService].map((provide) => ({
        provide,
        useValue: {},
      })),
    ],
  });
  expect(await TestBed.inject(PlanLoaderService).find(5)).toEqual(found);
});
