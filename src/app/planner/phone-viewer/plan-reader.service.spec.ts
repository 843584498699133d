import { TestBed } from '@angular/core/testing';
import { type Observable, of, throwError } from 'rxjs';
import { expect, it } from 'vitest';
import { UserAccountService } from '../../account/user-account.service';
import { ApiService } from '../../core/api.service';
import { GeneralUtilsService } from '../../core/general-utils.service';
import { PlanReaderService } from './plan-reader.service';

const currentUser = { user: { userAccountId: 5 } } as never;
const refused = (status: number) => throwError(() => ({ status }));

it.each<[string, Observable<unknown>, unknown]>([
  ['a plan', of({ sessionEntityId: 7 }), { sessionEntityId: 7 }],
  ['nothing', of(null), 'gone'],
  ['status 403', refused(403), 'gone'],
  ['status 404', refused(404), 'gone'],
  ['status 500', refused(500), undefined],
  ['no connection', refused(0), undefined],
  ['something else', of('no role'), undefined],
])('tells deleted plans from failures: the server answers with %s', async (_, reply, result) => {
  // Only public plans have a prepared file.
  const getKv = (path: string) => (path.includes('EditSession') ? reply : refused(404));
  TestBed.configureTestingModule({
    providers: [
      { provide: UserAccountService, useValue: {} },
      { provide: ApiService, useValue: { getKv } },
      { provide: GeneralUtilsService, useValue: { getDirectoryFromId: () => '' } },
    ],
  });
  expect(await TestBed.inject(PlanReaderService).read(7, { currentUser })).toEqual(result);
});
