/*
 * Checks that saves arriving while a plan's picture is still being made end in one further
 * picture, of the newest version. A stubbed overlay records each title it is asked to draw.
 */
import { TestBed } from '@angular/core/testing';
import { EMPTY } from 'rxjs';
import { expect, it } from 'vitest';
import { UserAccountService } from '../account/user-account.service';
import { UserActionService } from '../account/user-action.service';
import { FileOpenerService } from '../core/file-opener.service';
import { SessionEntityBean } from '../plan/session-plan';
import { GeneralSessionService } from '../planner/general-session.service';
import { UploadedFilesService } from '../sketches/uploads/uploaded-files.service';
import { OverlayService } from '../ui/modal/overlay.service';
import { PlanPrintingService } from './plan-printing.service';

it('makes another picture of a plan that is saved again while its first picture is being stored', async () => {
  const drawn: string[] = [];
  const open = async ({
    componentProps,
  }: {
    componentProps: { sessionData: SessionEntityBean };
  }) => {
    drawn.push(componentProps.sessionData.title!);
    // Keeps the first overlay open beyond the 5 ms pause below, so that the later saves arrive
    // during its run.
    await new Promise((resolve) => setTimeout(resolve, 10));
    return {};
  };
  // Picture making calls none of these five, so one stub object serves them all.
  const useless = [
    ...[UserAccountService, UserActionService, FileOpenerService],
    ...[GeneralSessionService, UploadedFilesService],
  ];
  TestBed.configureTestingModule({
    providers: [
      { provide: OverlayService, useValue: { open } },
      ...useless.map((provide) => ({ provide, useValue: { loggedInUser: EMPTY } })),
    ],
  });
  const printing = TestBed.inject(PlanPrintingService);
  const make = (title: string) =>
    printing.makePicture(Object.assign(new SessionEntityBean(), { sessionEntityId: 7, title }));
  const first = make('First');
  await new Promise((resolve) => setTimeout(resolve, 5));
  // Both saves have id 7, so "Third" replaces "Second" in the map of wanted plans before the
  // running loop looks there again.
  await Promise.all([make('Second'), make('Third'), first]);
  expect(drawn).toEqual(['First', 'Third']);
});
