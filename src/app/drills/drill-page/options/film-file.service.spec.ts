import { TestBed } from '@angular/core/testing';
import { AlertController } from '@ionic/angular/alert-controller';
import { type Observable, of, throwError } from 'rxjs';
import { afterEach, expect, it, vi } from 'vitest';
import { AlertService } from '../../../core/alert.service';
import { defaultSettings, SETTINGS } from '../../../core/settings';
import { FilmAddressesService } from '../../../viewer/player/film-addresses.service';
import { type FilmedItem, FilmFileService } from './film-file.service';

const MISSING = 'This looks like an old drill with no mp4 so we cant get you the file.';
const FAILED = 'The film could not be fetched.';

afterEach(() => vi.unstubAllGlobals());

it.each<[string, Observable<object>, boolean, string]>([
  ['the server has no film', of({}), false, MISSING],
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
      { provide: FilmAddressesService, useValue: { getEmbedableTempUrlForSketch: () => reply } },
      { provide: SETTINGS, useValue: defaultSettings('https://kestrova.test') },
    ],
  });
  const drill = { fileName: 'a', baseDir: 'films', hasMp4 } as FilmedItem;
  await TestBed.inject(FilmFileService).getFile(drill);
  expect(say.mock.calls.map(([text]) => text)).toEqual([message]);
});
