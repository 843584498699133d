/*
 * Collects the reasons for a report, sends them and closes with the reported record once the
 * server has accepted it. The reasons chosen are held in signals, which decide whether there is
 * anything to send. A failure ends in a message and an open dialog, while success first stamps the
 * caller's record and then hands it back as the result.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { ApiService } from '../../core/api.service';
import { sendAndConfirm, failureMessage } from '../../core/http/send-and-confirm';
import { injectErrorMessage } from '../../ui/error-message';
import { FabService } from '../../ui/fab.service';
import { DialogFootComponent } from '../../ui/modal/dialog-foot.component';
import { ModalBarComponent } from '../../ui/modal/modal-bar.component';
import { injectClose } from '../../ui/modal/own-overlay';
import { type ReportedRecord, type ReportedType, reportRequest } from './report';

const NOT_SENT = 'Your report was not sent. Please try again.';

/** Dialog to report a sketch, comment, question or answer to the staff, with reasons. */
@Component({
  selector: 'app-report-comment',
  imports: [DialogFootComponent, ModalBarComponent, IonCheckbox],
  templateUrl: './report-comment.component.html',
  styleUrl: './report-comment.component.scss',
})
export class ReportCommentComponent {
  readonly type = input.required<ReportedType>();
  readonly data = input.required<ReportedRecord>();
  readonly showDuplicate = input(true);

  private readonly api = inject(ApiService);
  protected readonly close = injectClose<{ type: ReportedType; data: ReportedRecord }>();
  private readonly fab = inject(FabService);

  protected readonly duplicate = signal(false);
  protected readonly inappropriate = signal(false);
  protected readonly advertisement = signal(false);
  protected readonly isSending = signal(false);
  protected readonly errorMessage = injectErrorMessage();
  /**
   * A duplicate mark counts only while that choice is shown. With showDuplicate false, one of the
   * other two reasons is needed.
   */
  protected readonly hasReason = computed(
    () =>
      (this.showDuplicate() && this.duplicate()) || this.inappropriate() || this.advertisement(),
  );

  /**
   * Ionic calls this hook by its name once the opening transition has finished.
   */
  ionViewDidEnter(): void {
    this.fab.fabMessages.next('closeIfOpen');
  }

  /** Sends the report. After an error the dialog stays open, so that the user can try again. */
  protected async report(
    inappropriate: boolean,
    advertisement: boolean,
    duplicate: boolean,
  ): Promise<void> {
    const type = this.type();
    const data = this.data();
    const reasons = { inappropriate, advertisement, duplicate };
    const [path, query] = reportRequest(type, data, reasons, location.href);
    this.isSending.set(true);
    this.errorMessage.show('');
    try {
      await sendAndConfirm(this.api.getKvText(path, query));
    } catch (error) {
      // A refusal by the server shows NOT_SENT. If the outcome is unknown, as with status 500, the
      // message says that the arrival could not be confirmed.
      this.errorMessage.show(failureMessage(error, NOT_SENT, 'your report has arrived'));
      // Leaves before the record is stamped. The finally block still runs, so isSending is reset
      // for another try.
      return;
    } finally {
      this.isSending.set(false);
    }
    // One time is shared by all chosen reasons, so their stamps are equal.
    const now = Date.now();
    // This changes the caller's own object, so whoever holds the record sees the flag without
    // loading it again.
    if (inappropriate) data.inappropriateFlagTimestamp = now;
    if (duplicate) data.duplicateFlagTimestamp = now;
    if (advertisement) data.advertisementFlagTimestamp = now;
    await this.close({ type, data });
  }
}
