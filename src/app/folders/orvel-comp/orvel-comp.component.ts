/*
 * Collects a club's entry for the competition, sends it and then offers a text to copy. The entry
 * signal holds the form's values, prefilled from the signed-in user and the current sport, and the
 * form built on it adds the validation rules. Submitting builds the members' text from the same
 * values that go to the server, and formSent turns true only when the sending is confirmed. The
 * copy action reads the stored text, so it has nothing to copy before a submit.
 */
import { Component, inject, signal } from '@angular/core';
import {
  form,
  FormField,
  maxLength,
  pattern,
  required,
  type SchemaPath,
} from '@angular/forms/signals';
import { EMAIL_PATTERN } from '../../account/email-pattern';
import { injectSport } from '../../account/signed-in';
import { UserAccountService } from '../../account/user-account.service';
import { ApiService } from '../../core/api.service';
import { writeClipboard } from '../../core/device/clipboard';
import { sendAndConfirm } from '../../core/http/send-and-confirm';
import { SETTINGS } from '../../core/settings';
import { ToastService } from '../../core/toast.service';
import { BusyTextComponent } from '../../ui/fields/busy-text.component';
import { FieldMessagesComponent } from '../../ui/fields/field-messages.component';
import { TextFieldComponent } from '../../ui/fields/text-field.component';
import { IconComponent } from '../../ui/icon/icon.component';
import { askBeforeLoss, injectClose } from '../../ui/modal/own-overlay';
import { competitionText, plainText, type TextPart } from './competition-text';

/**
 * Checks the characters only, not their order or number: "+44 (0)20 123" passes, "123 ext 4" does
 * not.
 */
const PHONE = /^[- +()0-9]+$/;

/**
 * A text of 200 characters still passes, 201 fails. The longer name appears only in the message
 * about the length.
 */
function named(field: SchemaPath<string>, name: string, longName = name): void {
  required(field, { message: `${name} is required` });
  maxLength(field, 200, { message: `${longName} can be no longer than 200 characters` });
}

/**
 * The form for a club's entry in the camera competition. Afterwards it shows a text for the club's
 * members.
 */
@Component({
  selector: 'app-orvel-comp',
  imports: [
    FieldMessagesComponent,
    FormField,
    IconComponent,
    BusyTextComponent,
    TextFieldComponent,
  ],
  templateUrl: './orvel-comp.component.html',
  styleUrls: ['../../ui/fields/field-box.scss', './orvel-comp.component.scss'],
})
export class OrvelCompComponent {
  private readonly api = inject(ApiService);
  protected readonly close = injectClose();
  private readonly toasts = inject(ToastService);
  private readonly accounts = inject(SETTINGS).competitionAccounts;
  private readonly user = inject(UserAccountService).currentUser();
  private readonly sport = injectSport();

  protected readonly sports = this.user.usi?.userSportInterests;
  protected readonly loading = signal(false);
  protected readonly formSent = signal(false);
  protected readonly compText = signal<TextPart[][]>([]);

  private readonly entry = signal({
    fullName: this.user.user?.fullName ?? '',
    tel: '',
    email: this.user.user?.email ?? '',
    clubName: '',
    clubRole: '',
    sportName: this.sport().sportName ?? '',
    instagram: '',
    marketing: false,
  });
  protected readonly fields = form(this.entry, (path) => {
    named(path.fullName, 'Name');
    required(path.tel, { message: 'Number is required' });
    pattern(path.tel, PHONE, { message: 'Please enter a valid phone number' });
    required(path.email, { message: 'Email is required' });
    pattern(path.email, EMAIL_PATTERN, { message: 'Please enter a valid email address' });
    named(path.clubName, 'Club name');
    named(path.clubRole, 'Club role');
    required(path.sportName, { message: 'Sport is required' });
    named(path.instagram, 'Club instagram');
  });

  constructor() {
    // Sending does not reset the form, so its fields stay dirty; without the second condition the
    // question would still come after a successful entry.
    askBeforeLoss(() => this.fields().dirty() && !this.formSent(), 'sent');
  }

  protected async submit(event: Event): Promise<void> {
    event.preventDefault();
    // The loading check keeps a second submit from sending the entry twice while the first is
    // under way.
    if (!this.fields().valid() || this.loading()) return;
    this.loading.set(true);
    const entry = this.entry();
    // A sport without accounts gives undefined here, which competitionText turns into an empty
    // list of paragraphs.
    const account = this.accounts[this.sport().sportCodeId ?? 0];
    this.compText.set(competitionText(account, entry.instagram));
    const request = this.api.postKvText('drills/OrvelRegistration.do', entry, { page: true });
    // An error and an unconfirmed reply both count as false. The form then stays open with its
    // values for another try, and the line that ends the loading state is reached either way.
    if (await sendAndConfirm(request).catch(() => false)) this.formSent.set(true);
    else void this.toasts.presentToast('Please try again', 'The entry was not sent');
    this.loading.set(false);
  }

  protected text(): string {
    return plainText(this.compText());
  }

  protected async copy(): Promise<void> {
    await writeClipboard(this.text());
    void this.toasts.presentSuccess('Copied to clipboard!');
  }
}
