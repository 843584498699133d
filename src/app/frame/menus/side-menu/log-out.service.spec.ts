import { TestBed } from '@angular/core/testing';
import { TranslateService } from '@ngx-translate/core';
import { expect, it, vi } from 'vitest';
import texts from '../../../../assets/i18n/en.json';
import { SignOutService } from '../../../account/sign-out.service';
import { AlertService } from '../../../core/alert.service';
import { holdKeptWork } from '../../../core/device/page-load';
import { LogOutService } from './log-out.service';

it.each([
  { work: 'a plan that is kept on the device', hold: holdKeptWork, said: 'stays on this device' },
  { work: 'an upload', hold: (event: Event) => event.preventDefault(), said: 'now ends it' },
  { work: 'nothing', hold: () => undefined, said: undefined },
])('says before logging out what happens to unsaved work: $work', async ({ hold, said }) => {
  const [confirm, logout] = [vi.fn(async () => false), vi.fn(async () => '')];
  const instant = (key: string) =>
    texts.logout.unfinished[key.split('.').at(-1) as keyof typeof texts.logout.unfinished];
  TestBed.configureTestingModule({
    providers: [
      { provide: AlertService, useValue: { confirm } },
      { provide: SignOutService, useValue: { logout } },
      { provide: TranslateService, useValue: { instant } },
    ],
  });
  addEventListener('beforeunload', hold);
  await TestBed.inject(LogOutService).logOut();
  removeEventListener('beforeunload', hold);
  expect(logout).toHaveBeenCalledTimes(said ? 0 : 1);
  if (said) expect(confirm.mock.calls[0]).toContainEqual(expect.stringContaining(said));
});
