/*
 * Renames a group, uploads its images and fetches its activity figures. The two changes go through
 * `sendAndConfirm` and then start a reload of the user's account, whereas a failed review request
 * ends as undefined instead of an error.
 */
import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { SignInService } from '../../account/sign-in.service';
import type { VoucherGroup } from '../../account/user-details';
import { ApiService } from '../../core/api.service';
import { sendAndConfirm } from '../../core/http/send-and-confirm';
import { SETTINGS } from '../../core/settings';
import { reviewPeriod } from './review-period';

/** Number of things that members of a group did. */
interface Activity {
  sessions: number;
  customPractices: number;
  logins: number;
}

export interface GroupReview {
  eachMemberStat: (Activity & { userAccount: { fullName?: string } })[];
  groupTotal: Activity;
}

/**
 * Requests for the admins of a group. Changes reject with `ChangeFailedError` if the server did not
 * make them.
 */
@Service()
export class GroupAdminService {
  private readonly api = inject(ApiService);
  private readonly signIn = inject(SignInService);
  private readonly timeZone = inject(SETTINGS).serverTimeZone;

  async rename(group: VoucherGroup, nvTit: string): Promise<void> {
    const nvId = groupId(group);
    // Reads the groups from the server again; the rename counts as done only if the group with
    // this id has exactly the new title.
    const find = async () => {
      const { voucherGroups = [] } = await this.signIn.readFromServer();
      return voucherGroups.some((one) => groupId(one) === nvId && one.title === nvTit);
    };
    const request = this.api.postKvText('drills/SaveNewNoltVtitle.do', { nvTit, nvId });
    // A reply counts as success whatever its text says.
    await sendAndConfirm(request, { read: () => true, find });
    this.showChange();
  }

  /** `image` is the Base64 text of a PNG. */
  async changeImage(
    group: VoucherGroup,
    imageType: 'logo' | 'banner',
    image: string,
  ): Promise<void> {
    // Base64 can contain `+`, which means a space in form data; encoded it becomes `%2B`.
    const imageDataString = encodeURIComponent(image);
    const form = { noltvId: groupId(group), imageDataString, imageType };
    await sendAndConfirm(this.api.kvJSONPost('/corvane/Club/UploadVoucherImage.do', form, false));
    this.showChange();
  }

  async review(group: VoucherGroup): Promise<GroupReview | undefined> {
    const form = {
      ...reviewPeriod(new Date(), this.timeZone),
      nvId: groupId(group),
      forward: 'ajax',
    };
    const request = this.api.postKv<GroupReview | null>('drills/ClubReview.do', form);
    const reply = await firstValueFrom(request).catch(() => undefined);
    if (!reply?.groupTotal) return undefined;
    // Drops empty entries and those without an account, so that users of the review can read
    // `userAccount` unchecked. A missing list becomes an empty one.
    const eachMemberStat = (reply.eachMemberStat ?? []).filter((one) => one?.userAccount);
    return { ...reply, eachMemberStat };
  }

  /** Loads the user's account again, because menus and banners take the group from there. */
  private showChange(): void {
    // Not awaited: a change resolves before the account has been reloaded.
    void this.signIn.getUserProperties(false, false);
  }
}

/**
 * `voucherId` takes precedence, and even 0 counts as present.
 */
const groupId = ({ noltVoucherId, voucherId }: VoucherGroup) => voucherId ?? noltVoucherId;
