/*
 * Lets the user replace or remove the profile picture. A user with a picture first chooses in an
 * action sheet; without one, the cropper opens directly. Both ways end alike: the account in
 * memory gets the new values, and then the user's properties are read again.
 */
import { inject, Service } from '@angular/core';
import { ActionSheetController } from '@ionic/angular/action-sheet-controller';
import { TranslateService } from '@ngx-translate/core';
import { AlertService } from '../../core/alert.service';
import { ApiService } from '../../core/api.service';
import { sendAndConfirm, recordWith, failureMessage } from '../../core/http/send-and-confirm';
import { CropperService } from '../../ui/cropper/cropper.service';
import { SignInService } from '../sign-in.service';
import { UserAccountService } from '../user-account.service';
import type { UserAccount } from '../user-details';

/** Changes or removes the signed-in user's picture. */
@Service()
export class OwnPictureService {
  private readonly account = inject(UserAccountService);
  private readonly alerts = inject(AlertService);
  private readonly api = inject(ApiService);
  private readonly cropper = inject(CropperService);
  private readonly sheets = inject(ActionSheetController);
  private readonly signIn = inject(SignInService);
  private readonly texts = inject(TranslateService);

  async change(file: HTMLInputElement): Promise<void> {
    const { user } = this.account.currentUser();
    if (!user) return;
    if (!user.portraitSrc) return this.getNewImage(user, file);
    const text = (key: string) => this.texts.instant(key);
    const remove = {
      text: text('profile.removeImage'),
      role: 'destructive',
      // `void` keeps the promise from the sheet, which would otherwise wait for the removal before
      // it closes.
      handler: () => void this.removeImage(user),
    };
    // The button for removing is left out while the address is that of the placeholder,
    // "noImage.gif".
    const sheet = await this.sheets.create({
      header: text('profile.changeImage'),
      buttons: [
        { text: text('profile.newProfileImage'), handler: () => void this.getNewImage(user, file) },
        ...(user.portraitSrc.includes('noImage.gif') ? [] : [remove]),
        { text: text('cancel'), role: 'cancel' },
      ],
    });
    await sheet.present();
  }

  private async getNewImage({ userAccountId }: UserAccount, file: HTMLInputElement) {
    const result = await this.cropper.getImage(file, {
      updateId: userAccountId,
      title: 'profile.newProfileImage',
      width: 300,
      height: 300,
      whose: 'profile',
      roundCrop: true,
    });
    // The cropper can also end without a picture; the account then stays as it is.
    if (typeof result !== 'object' || !result.data) return;
    this.account.changeAccount(userAccountId, { portraitSrc: result.data, hasProfileImage: true });
    await this.signIn.getUserProperties(false, false);
  }

  /** Removes the picture. Only `portraitSrc` is used from the reply. */
  private async removeImage({ userAccountId }: UserAccount): Promise<void> {
    const path = 'corvane/UserProfile/S3SetProfileImage.do';
    const request = this.api.postKv<UserAccount | null>(path, { userAccountId, clearImage: true });
    try {
      const { portraitSrc = '' } = await sendAndConfirm(request, {
        read: recordWith<UserAccount>('userAccountId'),
        // Looks on the server whether the picture is gone. Gives the user if so, false if the
        // picture is still there, and undefined if nobody is signed in.
        find: async () => {
          const { user } = await this.signIn.readFromServer();
          return !user?.hasProfileImage && user;
        },
      });
      // An address missing from the reply becomes empty, so the next change goes straight to the
      // cropper.
      this.account.changeAccount(userAccountId, { portraitSrc, hasProfileImage: false });
    } catch (error) {
      // After a failure the account in memory is left alone, so the old picture stays visible.
      const refused = 'There was an error removing your picture';
      const message = failureMessage(error, refused, 'your picture was removed');
      return this.alerts.say(message, 'Account Update Failed');
    }
    await this.signIn.getUserProperties(false, false);
  }
}
