/*
 * Runs FolderMover against stubbed folders to check two things: that an item moves in the open
 * lists only when the server has it in the destination, and which text the user then reads. Lost
 * replies are settled by what the destination holds.
 */
import { TestBed } from '@angular/core/testing';
import { of, throwError } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { ToastService } from '../../core/toast.service';
import { FoldersService } from '../folders.service';
import type { FolderMedia, FolderPlan } from '../session-folder';
import { FolderMover } from './folder-mover.service';

/**
 * Both items still name folder 1. The search in the destination goes by key, so this does not stop
 * a match.
 */
const plan = { sessionEntityId: 5, sessionFolderId: 1 } as FolderPlan;
const picture = { customPracticeId: 6, sessionFolderId: 1 } as FolderMedia;

it.each([
  { reply: 'success', there: {}, isMoved: true },
  { reply: 'lost', there: { sessions: [plan], media: [picture] }, isMoved: true },
  { reply: 'lost', there: { sessions: [], media: [] }, isMoved: false },
  { reply: 'lost', there: undefined, isMoved: false },
])('moves an item only if the server has moved it: %o', async ({ reply, there, isMoved }) => {
  // A lost reply is an Observable that fails once subscribed to, so the mover has to look into the
  // destination.
  const answer = () => (reply === 'lost' ? throwError(() => 0) : of(reply));
  const folders = {
    moveSession: answer,
    moveMedia: answer,
    // Without contents the check fails too, and the move then counts as not done.
    readNow: async () => there ?? Promise.reject(new Error('No answer')),
    pluckSession: vi.fn(),
    updateSession: vi.fn(),
    pluckMedia: vi.fn(),
    updateMedia: vi.fn(),
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: FoldersService, useValue: folders },
      { provide: ToastService, useValue: { presentSuccess: vi.fn() } },
    ],
  });
  const mover = TestBed.inject(FolderMover);
  // Waits for both moves even if one rejects, so plans and media are each checked.
  const moved = await Promise.allSettled([mover.move(plan, 2), mover.move(picture, 2)]);
  expect(moved.map(({ status }) => status === 'fulfilled')).toEqual([isMoved, isMoved]);
  for (const change of [folders.updateSession, folders.updateMedia]) {
    // Number turns true into 1 call and false into none.
    expect(change).toHaveBeenCalledTimes(Number(isMoved));
  }
});

it.each([
  [{ receivedFrom: true }, true, 'Your session has been moved. Only you see it there.'],
  [{ receivedFrom: true }, false, 'Your session has been moved'],
  [{}, true, 'Your session has been moved'],
] as const)(
  'after moving a plan with %o to a folder (shared: %s) says "%s"',
  async (fields, isShared, text) => {
    // A plan whose move succeeds needs just these three methods.
    const folders = {
      moveSession: () => of('moved'),
      pluckSession: vi.fn(),
      updateSession: vi.fn(),
    };
    const presentSuccess = vi.fn();
    TestBed.configureTestingModule({
      providers: [
        { provide: FoldersService, useValue: folders },
        { provide: ToastService, useValue: { presentSuccess } },
      ],
    });
    await TestBed.inject(FolderMover).move({ ...plan, ...fields }, 2, isShared);
    expect(presentSuccess.mock.calls[0][0]).toBe(text);
  },
);
