/*
 * Runs upload notices through NexterService and checks the states that a subscriber sees for one
 * item. Only the socket is replaced, so each record also passes through ArrivedFilesService, which
 * turns it into a file with a status.
 */
import { TestBed } from '@angular/core/testing';
import { BehaviorSubject } from 'rxjs';
import { expect, it } from 'vitest';
import type { SocketData } from '../live/socket-data';
import { WebsocketService } from '../live/websocket.service';
import { NexterService } from './nexter.service';

it('follows an upload while it is processed, and removes it after the second notice of its end', () => {
  // The empty first record has no method, so it yields no file and adds no state.
  const socketData = new BehaviorSubject<SocketData>({});
  const getMyData = (method: string, record: SocketData, broadcast?: boolean) =>
    record.method === `${broadcast ? 'b_' : 'r_'}${method}` ? record.data : undefined;
  TestBed.configureTestingModule({
    providers: [{ provide: WebsocketService, useValue: { socketData, getMyData } }],
  });
  const service = TestBed.inject(NexterService);
  const states: (string | undefined)[] = [];
  service.getPendingSketch(7)?.subscribe((entry) => states.push(entry?.status));
  const receive = (method: string, data: object) => socketData.next({ method, data });

  receive('r_sketchSaveExternalFilePath', { sketch: { customPracticeId: 7 } });
  // A notice without a sketch is dropped, so this failure leaves the entry at "Processing..." and
  // adds nothing to the states.
  receive('r_lambdaResizeImages', { error: 'error' });
  // Without an image type the item counts as a video, so it becomes "Resized" and still waits for
  // the transcoding.
  receive('r_lambdaResizeImages', { sketch: { customPracticeId: 7 } });
  receive('b_transcodeComplete', { sketch: { customPracticeId: 7 } });
  receive('b_transcodeComplete', { sketch: { customPracticeId: 7 } });
  expect(states).toEqual([undefined, 'Processing...', 'Resized', 'Done', undefined]);
  expect(service.getPendingSketch(undefined)).toBeUndefined();
});
