/*
 * Makes the PDF of a plan as soon as its view opens and hands it over as a download, a file on the
 * phone or an upload. `start` drives the whole run: it loads the plan, has `PlanPdfService` print
 * it and passes the bytes to `deliver`, while errors from printing or delivery go to `explain`.
 * The signals carry progress and failure to the template. Whether the component sits in a modal
 * decides how nearly every path ends: by closing the modal or by showing a message in place.
 */
import { NgTemplateOutlet } from '@angular/common';
import {
  Component,
  DestroyRef,
  ErrorHandler,
  inject,
  input,
  type OnInit,
  output,
  signal,
} from '@angular/core';
import type { ViewDidEnter } from '@ionic/angular';
import { IonButton } from '@ionic/angular/ion-button';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { ApiService } from '../../core/api.service';
import { saveFile } from '../../core/device/files';
import { isNativeApp } from '../../core/device/platform';
import { FileOpenerService } from '../../core/file-opener.service';
import { sendAndConfirm } from '../../core/http/send-and-confirm';
import { SETTINGS } from '../../core/settings';
import { ToastService } from '../../core/toast.service';
import { templateFor } from '../../plan/layout/page-layout';
import type { SessionEntityBean } from '../../plan/session-plan';
import { TryAgainDirective } from '../../ui/directives/try-again.directive';
import { IconComponent } from '../../ui/icon/icon.component';
import { LonePageComponent } from '../../ui/lone-page.component';
import { injectClose } from '../../ui/modal/own-overlay';
import { PracticesTooLarge, TooManyDiagrams } from '../layout/print-errors';
import { PlanPdfService } from './plan-pdf.service';

/**
 * `Blob` takes only views on a plain `ArrayBuffer`, not on shared memory, hence the narrower type.
 */
type Bytes = Uint8Array<ArrayBuffer>;

/** Creates a plan's PDF, then downloads it, saves it on the phone or uploads it to the server. */
@Component({
  selector: 'app-print-pdf',
  imports: [
    IconComponent,
    IonButton,
    IonSpinner,
    LonePageComponent,
    NgTemplateOutlet,
    TranslatePipe,
    TryAgainDirective,
  ],
  templateUrl: './print-pdf.component.html',
  styleUrls: ['../making-card.scss', './print-pdf.component.scss'],
})
export class PrintPdfComponent implements OnInit, ViewDidEnter {
  /** Without an id, the sample plan is printed. */
  readonly sessionEntityId = input<number>();
  readonly inModal = input(false);
  /**
   * Together with `generateThumbnail`, this starts the run on creation; either one alone does not.
   */
  readonly inline = input(false);
  readonly generateThumbnail = input(false);
  /** Whether to store the document on the server instead of giving it to the user. */
  readonly uploadPdf = input(false);
  readonly newThumbnail = output<void>();

  private readonly api = inject(ApiService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly settings = inject(SETTINGS);
  private readonly files = inject(FileOpenerService);
  private readonly toasts = inject(ToastService);
  private readonly errors = inject(ErrorHandler);
  /**
   * Closes the modal. Only an upload passes a result to the opener; other ways out pass none.
   */
  private readonly leave = injectClose<'uploadSuccess' | 'uploadError'>();
  private readonly nav = inject(NavController);
  private readonly printer = inject(PlanPdfService);

  protected readonly status = signal('Preparing PDF..');
  /** The error message, if printing failed. */
  protected readonly failure = signal('');
  /** Whether the user can try again, because the server could not be reached. */
  protected readonly canRetry = signal(false);
  protected readonly isDone = signal(false);

  ngOnInit(): void {
    // `ionViewDidEnter` is not called for a view inside another one.
    if (this.inline() && this.generateThumbnail()) void this.start();
  }

  /**
   * Ionic calls this on each entry, so coming back to a view that was kept makes the PDF again.
   */
  ionViewDidEnter(): void {
    void this.start();
  }

  /**
   * Clears the outcome of an earlier run first, so a second attempt doesn't show the old error.
   */
  protected async start(): Promise<void> {
    this.failure.set('');
    this.canRetry.set(false);
    this.status.set('Preparing PDF..');
    const plan = await this.loadPlan();
    // `loadPlan` has already told the user, so there is nothing left to report.
    if (!plan) return;
    try {
      const pdf = await this.printer.print(plan, () => this.status.set('Waiting for images'));
      // The user may have closed the dialog meanwhile.
      if (this.destroyRef.destroyed) return;
      this.status.set('PDF Ready');
      // Awaited inside the `try`, so that a file that can't be saved is explained like a failed
      // print.
      await this.deliver(pdf, plan);
      this.isDone.set(true);
    } catch (error) {
      // Once the component is gone, errors are dropped, because nobody is left to read them.
      if (!this.destroyRef.destroyed) await this.explain(error);
    }
  }

  private async loadPlan(): Promise<SessionEntityBean | undefined> {
    // Only a missing id selects the sample plan. An id of 0 is kept and ends as a failed load,
    // without a request.
    const id = this.sessionEntityId() ?? this.settings.samplePlan;
    try {
      // The `await` matters: without it, a rejected load would skip this `catch` and leave `start`
      // with an unhandled error.
      if (id > 0) return await this.printer.loadPlan(id);
    } catch (error) {
      console.log('no plan', error);
    }
    void this.toasts.presentToast('Error loading data');
    if (this.inModal()) await this.leave();
    else this.offerRetry('This plan could not be loaded.');
    return undefined;
  }

  /**
   * Expected layout errors get their own message and no retry. Anything else is reported to the
   * error handler and may be tried again.
   */
  private async explain(error: unknown): Promise<void> {
    if (error instanceof TooManyDiagrams) {
      // The user still receives a document, which contains the reason instead of the plan.
      saveFile(pdfFile(await this.printer.printError(error.message)), 'Error.pdf');
      this.failure.set(error.message);
    } else if (error instanceof PracticesTooLarge) {
      void this.toasts.presentToast('Practices are too large, please reformat your plan');
      if (this.inModal()) await this.leave();
      else this.failure.set('Practices are too large, please reformat your plan');
    } else {
      this.errors.handleError(error);
      this.offerRetry('The PDF could not be made. Check your connection.');
    }
  }

  private offerRetry(message: string): void {
    this.failure.set(message);
    this.canRetry.set(true);
  }

  private async deliver(pdf: Bytes, plan: SessionEntityBean): Promise<void> {
    // Uploading needs a modal, since its result is returned by closing it; elsewhere `uploadPdf`
    // has no effect.
    if (this.inModal() && this.uploadPdf()) return this.upload(pdf, plan);
    const isNamed = this.inModal() && !!this.sessionEntityId();
    const { documentName } = templateFor(plan);
    // The time in ms keeps repeated prints of one plan apart: "Passing" becomes
    // `Passing-1700000000000` before cleaning. Sample plans and prints outside a modal take the
    // template's name.
    const title = isNamed ? `${plan.title ?? ''}-${Date.now()}` : documentName;
    const name = `${this.files.cleanName(title)}.pdf`;
    if (this.inModal() && isNativeApp()) {
      const path = await this.files.saveToDocs(await dataAddress(pdf), name);
      this.files.openFile(path);
    } else saveFile(pdfFile(pdf), name);
    if (this.inModal()) await this.leave();
  }

  private async upload(pdf: Bytes, plan: SessionEntityBean): Promise<void> {
    this.status.set('Uploading PDF');
    const form = new FormData();
    form.append('uploadFile', pdfFile(pdf), 'plan.pdf');
    form.append('seId', String(plan.sessionEntityId));
    // `FormData` would turn a missing title into the text "undefined", so the field is left out.
    if (plan.publicTitle) form.append('publicTitle', plan.publicTitle);
    form.append('dec', 'none');
    const request = this.api.postKvText('drills/Session/UploadPDF.do', {}, { body: form });
    // A failed upload becomes `false` here, so it closes the modal with `uploadError` and never
    // reaches `explain`.
    const isStored = await sendAndConfirm(request).catch(() => false);
    await this.leave(isStored ? 'uploadSuccess' : 'uploadError');
  }

  protected async close(): Promise<void> {
    if (this.inModal()) await this.leave();
    else await this.nav.navigateRoot('/');
  }
}

const pdfFile = (pdf: Bytes): Blob => new Blob([pdf], { type: 'application/pdf' });

/**
 * Encodes the PDF as a Base64 data address for saving on the phone. A read error rejects, which
 * `start` catches.
 */
function dataAddress(pdf: Bytes): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(String(reader.result));
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(pdfFile(pdf));
  });
}
