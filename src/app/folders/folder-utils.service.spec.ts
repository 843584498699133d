import { TestBed } from '@angular/core/testing';
import { of, throwError } from 'rxjs';
import { expect, it } from 'vitest';
import { AlertService } from '../core/alert.service';
import { ApiService } from '../core/api.service';
import { LoadingOverlayService } from '../core/loading-overlay.service';
import { ToastService } from '../core/toast.service';
import { RecentPlansService } from '../planner/recent-plans.service';
import { FolderUtilsService } from './folder-utils.service';
import { FoldersService } from './folders.service';

const LOST = undefined;

it.each([
  ['deleted', 'gone', 'complete', 'This file has been deleted!'],
  [LOST, 'gone', 'complete', 'This file has been deleted!'],
  ['', 'gone', 'complete', 'This file is no longer available to you.'],
  ['', 'there', false, 'There was an error deleting this file'],
])(
  'when the server replies "%s" to the deletion of a plan that is %s, the result is %s with the message "%s"',
  async (reply, state, outcome, words) => {
    const told: string[] = [];
    const tell = async (message: string) => void told.push(message);
    const getKvText = (path: string) => {
      if (path.includes('JSON/Session')) return of(state === 'gone' ? '' : '{"sessionEntityId":7}');
      return reply === LOST ? throwError(() => 0) : of(reply);
    };
    TestBed.configureTestingModule({
      providers: [
        { provide: ApiService, useValue: { getKvText } },
        { provide: AlertService, useValue: { confirm: async () => true, say: tell } },
        { provide: ToastService, useValue: { presentSuccess: tell, presentToast: tell } },
        {
          provide: LoadingOverlayService,
          useValue: { during: (work: () => Promise<unknown>) => work() },
        },
        { provide: FoldersService, useValue: { pluckSession: () => undefined } },
        { provide: RecentPlansService, useValue: { loadPlans: () => undefined } },
      ],
    });
    const plan = { sessionEntityId: 7 } as never;
    expect(await TestBed.inject(FolderUtilsService).deleteSession(plan)).toBe(outcome);
    expect(told).toEqual([words]);
  },
);
