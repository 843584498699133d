import { inject, Service } from '@angular/core';
import type { UserDetails } from '../account/user-details';
import { SETTINGS } from '../core/settings';

/** Knows who belongs to the organisation that has plan templates of its own. */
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
