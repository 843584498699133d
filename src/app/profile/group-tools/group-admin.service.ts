import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { SignInService } from '../../account/sign-in.service';
import type { VoucherGroup } from '../../account/user-details';
import { ApiService } from '../../core/api.service';
import { accepted } from '../../core/http/accepted';
import { reviewPeriod } from './review-period';

/** What a group's members did. */
interface Activity {
  sessions: number;
  customPractices: number;
  logins: number;
}

export interface GroupReview {
  eachMemberStat: (Activity & { userAccount: { fullName?: string } })[];
  groupTotal: Activity;
}

/** What those who look after a group ask of the server. */
@Service()
export class GroupAdminService {
  private readonly api = inject(ApiService);
  private readonly signIn = inject(SignInService);

  async rename(group: VoucherGroup, nvTit: string): Promise<boolean> {
    const values = { nvTit, nvId: groupId(group) };
    return this.isDone(this.api.postKvText('drills/SaveNewNoltVtitle.do', values));
  }

  /** `image` is the base64 text of a PNG. */
  async changeImage(
    group: VoucherGroup,
    imageType: 'logo' | 'banner',
    image: string,
  ): Promise<boolean> {
    const imageDataString = encodeURIComponent(image);
    const form = { noltvId: groupId(group), imageDataString, imageType };
    return this.isDone(this.api.kvJSONPost('/corvane/Club/UploadVoucherImage.do', form, false));
  }

  async review(group: VoucherGroup): Promise<GroupReview | undefined> {
    const form = { ...reviewPeriod(new Date()), nvId: groupId(group), forward: 'ajax' };
    const request = this.api.postKv<GroupReview | null>('drills/ClubReview.do', form);
    const reply = await firstValueFrom(request).catch(() => undefined);
    if (!reply?.groupTotal) return undefined;
    const eachMemberStat = (reply.eachMemberStat ?? []).filter((one) => one?.userAccount);
    return { ...reply, eachMemberStat };
  }

  /** Menus and banners show the group by the user's own record. */
  private async isDone(request: ReturnType<ApiService['postKvText']>): Promise<boolean> {
    if (!accepted(await firstValueFrom(request).catch(() => undefined))) return false;
    void this.signIn.getUserProperties(false, false);
    return true;
  }
}

const groupId = ({ noltVoucherId, voucherId }: VoucherGroup) => voucherId ?? noltVoucherId;
