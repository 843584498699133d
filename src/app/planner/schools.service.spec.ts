/*
 * Checks `isFenk` against settings that list one template account and one template voucher.
 */
import { TestBed } from '@angular/core/testing';
import { expect, it } from 'vitest';
import type { UserDetails } from '../account/user-details';
import { defaultSettings, SETTINGS } from '../core/settings';
import { SchoolsService } from './schools.service';

// Only the first voucher group counts, so the third row expects false although its second code is
// listed. Empty or absent groups must give false without throwing.
it.each([
  { isFenk: true, of: { user: { userName: 'head@school.test' } } },
  { isFenk: true, of: { voucherGroups: [{ voucherCode: 'fernh24' }] } },
  { isFenk: false, of: { voucherGroups: [{ voucherCode: 'fern' }, { voucherCode: 'fernh24' }] } },
  { isFenk: false, of: { voucherGroups: [] } },
  { isFenk: false, of: {} },
])('tells whether a user belongs to the organisation ($of): $isFenk', ({ isFenk, of }) => {
  const own = { templateAccounts: ['head@school.test'], templateVouchers: ['fernh24'] };
  // `own` is spread last so that its lists replace the defaults.
  const settings = { ...defaultSettings('https://kestrova.test'), ...own };
  TestBed.configureTestingModule({ providers: [{ provide: SETTINGS, useValue: settings }] });
  expect(TestBed.inject(SchoolsService).isFenk(of as UserDetails)).toBe(isFenk);
});
