/*
 * Drives the dialog in which a plan's public link is looked up, created and copied, and its pass
 * code changed. On start, check() asks PublishService for the current link and puts the outcome
 * into the published and state signals. Changes to the link or its code go through getLink(),
 * which takes the code from the open editor and replaces published with what the service returns.
 */
import { NgTemplateOutlet } from '@angular/common';
import {
  Component,
  type ElementRef,
  inject,
  input,
  type OnInit,
  signal,
  viewChild,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { UserActionService } from '../../account/user-action.service';
import { writeClipboard } from '../../core/device/clipboard';
import { focusWhenReady } from '../../core/focus/opened';
import { isUnconfirmed, failureMessage } from '../../core/http/send-and-confirm';
import { ToastService } from '../../core/toast.service';
import { NO_CODE } from '../../plan/published-link';
import { injectErrorMessage } from '../../ui/error-message';
import { BusyTextComponent } from '../../ui/fields/busy-text.component';
import { IconComponent } from '../../ui/icon/icon.component';
import { ModalBarComponent } from '../../ui/modal/modal-bar.component';
import { askBeforeLoss, injectClose } from '../../ui/modal/own-overlay';
import { PageMessageComponent } from '../../ui/page-message.component';
import { type PublishedLink, PublishService } from './publish.service';

/** Lets the user publish a plan under a link, with or without a pass code. */
@Component({
  selector: 'app-publish-web',
  imports: [
    IconComponent,
    BusyTextComponent,
    ModalBarComponent,
    NgTemplateOutlet,
    PageMessageComponent,
    TranslatePipe,
  ],
  templateUrl: './publish-web.component.html',
  styleUrls: ['./share-dialog.scss', './publish-web.component.scss'],
})
export class PublishWebComponent implements OnInit {
  readonly sessionEntityId = input.required<number>();

  protected readonly close = injectClose();
  private readonly publishing = inject(PublishService);
  private readonly toasts = inject(ToastService);
  private readonly userActions = inject(UserActionService);

  /**
   * 'failed' has two sources: a lookup that rejected, and a publish whose outcome is unconfirmed.
   * Neither clears published, so read that signal together with this one.
   */
  protected readonly state = signal<'checking' | 'ready' | 'failed'>('checking');
  /** Null if the plan is not public. */
  protected readonly published = signal<PublishedLink | null>(null);
  protected readonly isEditing = signal(false);
  protected readonly isMasked = signal(true);
  /** Text in the pass code field. */
  protected readonly typed = signal('');
  protected readonly busy = signal(false);
  protected readonly errorMessage = injectErrorMessage();
  private readonly link = viewChild<ElementRef<HTMLElement>>('field');

  constructor() {
    // Holds only for an open editor whose text differs from the stored code. Without a link the
    // comparison is with an empty text, so an untouched editor doesn't count. While busy, the text
    // is already being sent.
    askBeforeLoss(
      () => !this.busy() && this.isEditing() && this.typed() !== (this.published()?.passCode ?? ''),
    );
  }

  /**
   * A required input can't be read in the constructor yet, so the lookup starts here. Nobody
   * awaits it, because check() turns a rejection into 'failed'.
   */
  ngOnInit(): void {
    void this.check();
  }

  protected async check(): Promise<void> {
    this.state.set('checking');
    this.errorMessage.show('');
    try {
      this.published.set(await this.publishing.check(this.sessionEntityId()));
      this.state.set('ready');
    } catch {
      this.state.set('failed');
    }
  }

  protected async getLink(): Promise<void> {
    // No await lies between this test and setting busy, so two quick taps can't both get through.
    if (this.busy()) return;
    this.errorMessage.show('');
    // Ignore text left in a closed editor.
    const typed = this.isEditing() ? this.typed().trim() : '';
    // The plan may have been published elsewhere since. Its pass code must not be removed then.
    const passCode = this.published() ? typed : typed || undefined;
    // With a known link, an empty text stays '' and removes the code; with none it has become
    // undefined, which leaves a code set elsewhere alone. Returning before busy is set leaves
    // nothing to reset.
    if (passCode === NO_CODE) {
      this.errorMessage.show('This passcode is too easy to guess. Please choose another.');
      return;
    }
    this.busy.set(true);
    try {
      this.published.set(await this.publishing.publish(this.sessionEntityId(), passCode));
      // Closed only after success, so a failed attempt keeps the typed text.
      this.isEditing.set(false);
      // Screen readers then read the link aloud, and "COPY" is the next control.
      focusWhenReady(() => this.link()?.nativeElement);
      this.userActions.recordUserAction('publishToWeb');
    } catch (error) {
      const refused = 'That did not work. Please check your connection and try again.';
      this.errorMessage.show(failureMessage(error, refused, 'the link was changed'));
      // Don't show a pass code that the server may not have stored.
      if (isUnconfirmed(error)) this.state.set('failed');
    } finally {
      this.busy.set(false);
    }
  }

  /**
   * Reloads the field from the stored code on opening and closing alike, which drops an abandoned
   * draft.
   */
  protected toggleEditor(): void {
    this.typed.set(this.published()?.passCode ?? '');
    this.isEditing.update((isOpen) => !isOpen);
  }

  /**
   * Works with the editor open or closed, since getLink() sees an empty text either way.
   */
  protected async removePassCode(): Promise<void> {
    this.typed.set('');
    await this.getLink();
  }

  protected async copy(field: HTMLInputElement): Promise<void> {
    try {
      await writeClipboard(field.value);
      void this.toasts.presentSuccess('Copied URL to clipboard!', 5000);
    } catch {
      field.select();
      void this.toasts.presentToast(
        'The link could not be copied. It is selected: copy it by hand.',
      );
    }
  }
}
