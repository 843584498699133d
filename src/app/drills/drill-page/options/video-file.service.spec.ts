import { TestBed } from '@angular/core/testing';
import { AlertController } from '@ionic/angular/alert-controller';
import { type Observable, of, throwError } from 'rxjs';
import { afterEach, expect, it, vi } from 'vitest';
import { AlertService } from '../../../core/alert.service';
import { defaultSettings, SETTINGS } from '../../../core/settings';
import { VideoAddressesService } from '../../../viewer/player/video-addresses.service';
import { type VideoItem, VideoFileService } from './video-file.service';

const MISSING = 'This looks like an old drill with no mp4 so we cant get you the file.';
const FAILED = 'The video could not be fetched.';

afterEach(() => vi.unstubAllGlobals());

it.each<[string, Observable<object>, boolean, string]>([
  ['the server has no video', of({}), false, MISSING],
  ['the request fails', throwError(() => 500), false, FAILED],
  ['the download fails', of({ expiringUrl: 'https://kestrova.test/a.mp4' }), false, FAILED],
  ['no older file is found either', throwError(() => 500), true, 'Unable to find video'],
])('tells staff the reason if %s', async (_, reply, hasMp4, message) => {
  const say = vi.fn();
  const fetching = vi.fn().mockResolvedValue({ ok: false, status: 503 });
  vi.stubGlobal('fetch', fetching);
  TestBed.configureTestingModule({
    providers: [
      { provide: AlertController, useValue: {} },
      { provide: AlertService, useValue: { say } },
      { provide: VideoAddressesService, useValue: { getEmbedableTempUrlForSketch: () => reply } },
      { provide: SETTINGS, useValue: defaultSettings('https://kestrova.test') },
    ],
  });
  const drill = { fileName: 'a', baseDir: 'videos', hasMp4 } as VideoItem;
  await TestBed.inject(VideoFileService).getFile(drill);
  expect(say.mock.calls.map(([text]) => text)).toEqual([message]);
});
