/*
 * Shows an editable form of the user's postal address and saves only the lines that differ from
 * those known when the page was created. One snapshot of the signed-in user's address is both the
 * form's starting value and the baseline for that comparison. Submitting passes the changed lines
 * to the details service. Success starts a reload of the user's properties and takes the page off
 * its navigation stack, while failure leaves the page and the typed text in place. The form's
 * dirty state also feeds the question asked before unsaved input is lost.
 */
import { Component, ElementRef, inject, signal } from '@angular/core';
import { form, FormField, maxLength } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { BasicDetailsService } from '../../../account/basic-details.service';
import { SignInService } from '../../../account/sign-in.service';
import { UserAccountService } from '../../../account/user-account.service';
import type { UserAccount } from '../../../account/user-details';
import { BusyTextComponent } from '../../../ui/fields/busy-text.component';
import { TextFieldComponent } from '../../../ui/fields/text-field.component';
import { askBeforeLoss } from '../../../ui/modal/own-overlay';
import { StackBarComponent } from '../../../ui/modal/stack-bar.component';

/** The fields of an address, with their `autocomplete` values. */
const LINES = [
  { name: 'address1', label: 'profile.address.address1', autocomplete: 'address-line1' },
  { name: 'address2', label: 'profile.address.address2', autocomplete: 'address-line2' },
  { name: 'city', label: 'profile.address.city', autocomplete: 'address-level2' },
  { name: 'state', label: 'profile.address.county', autocomplete: 'address-level1' },
  { name: 'postCode', label: 'profile.address.postCode', autocomplete: 'postal-code' },
] as const;

/**
 * Angular calls no function here: the text is built once, when the form is created, so the limit
 * must be passed to both maxLength and this helper.
 */
const tooLong = (what: string, limit: number) => ({
  message: `${what} cant be longer than ${limit} characters`,
});

/**
 * Gives each form field a string even without an account, so that the inputs and the later
 * comparison have a value to work with. The defaults replace undefined, but not null.
 */
function addressOf(account?: UserAccount) {
  const { address1 = '', address2 = '', city = '', state = '', postCode = '' } = account ?? {};
  return { address1, address2, city, state, postCode };
}

/** The page for the user's postal address. */
@Component({
  selector: 'app-manage-comms',
  imports: [FormField, BusyTextComponent, StackBarComponent, TextFieldComponent, TranslatePipe],
  templateUrl: './manage-address.component.html',
  styleUrl: '../settings-page.scss',
})
export class ManageAddressComponent {
  private readonly details = inject(BasicDetailsService);
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  private readonly signIn = inject(SignInService);
  protected readonly lines = LINES;
  protected readonly isSaving = signal(false);
  /**
   * Read once, so later changes to the account don't move the baseline. It must stay above the
   * address signal, because field initializers run in order.
   */
  private readonly known = addressOf(inject(UserAccountService).currentUser().user);
  private readonly address = signal(this.known);
  /**
   * The limits are inclusive: a city of 30 characters is valid and one of 31 is not.
   */
  protected readonly addressForm = form(this.address, (fields) => {
    maxLength(fields.address1, 30, tooLong('Address', 30));
    maxLength(fields.address2, 30, tooLong('Address', 30));
    maxLength(fields.city, 30, tooLong('City', 30));
    maxLength(fields.state, 30, tooLong('State/County', 30));
    maxLength(fields.postCode, 15, tooLong('Post code', 15));
  });

  constructor() {
    askBeforeLoss(() => this.addressForm().dirty());
  }

  /**
   * Returns only the fields that the user has changed, because another device may have changed the
   * others.
   */
  private changedLines(): Partial<typeof this.known> {
    // Object.entries types its keys as plain strings, hence the cast. If only the city goes from
    // "Leeds" to "York", the result is { city: 'York' }; a line that was emptied is sent as ''.
    const lines = Object.entries(this.address()) as [keyof typeof this.known, string][];
    return Object.fromEntries(lines.filter(([name, line]) => line !== this.known[name]));
  }

  protected async saveAddress(event: Event): Promise<void> {
    event.preventDefault();
    const { dirty, invalid } = this.addressForm();
    // A field stays dirty when its old text is typed back, so a save can go ahead with no changed
    // lines and send just the emptied third line.
    if (!dirty() || invalid() || this.isSaving()) return;
    this.isSaving.set(true);
    // Clear the third line: the form doesn't show it, and it may belong to the old address.
    const isSaved = await this.details.save(
      { ...this.changedLines(), address3: '' },
      {
        saved: 'Your address has been saved!',
        failed: 'There was an error updating your address',
        heading: 'Address Update Failed',
      },
    );
    // Released before the result is looked at, so that the user can submit again after a failed
    // save.
    this.isSaving.set(false);
    if (!isSaved) return;
    void this.signIn.getUserProperties(false, false);
    void this.host.closest('ion-nav')?.pop();
  }
}
