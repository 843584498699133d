import { inject, Service } from '@angular/core';
import type { UserDetails } from '../account/user-details';
import { SETTINGS } from '../core/settings';

/** Tells which users belong to the organisation that has its own plan templates. */
@Service()
export class SchoolsService {
  private readonly settings = inject(SETTINGS);

  isFenk({ user, voucherGroups }: UserDetails): boolean {
    const { templateAccounts, templateVouchers } = this.settings;
    const voucher = voucherGroups?.[0]?.voucherCode;
    return (
      templateAccounts.includes(user?.userName ?? '') ||
      (!!voucher && templateVouchers.includes(voucher))
    );
  }
}
