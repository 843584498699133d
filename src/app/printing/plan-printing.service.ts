import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { UserAccountService } from '../account/user-account.service';
import { UserActionService } from '../account/user-action.service';
import { AlertService } from '../core/alert.service';
import { openAddress } from '../core/device/files';
import { isNativeApp } from '../core/device/platform';
import { FileOpenerService } from '../core/file-opener.service';
import { LoadingOverlayService } from '../core/loading-overlay.service';
import { SETTINGS } from '../core/settings';
import { shareRunningCall } from '../core/share-running-call';
import { sleep } from '../core/timing';
import { ToastService } from '../core/toast.service';
import type { SessionEntityBean } from '../plan/session-plan';
import { GeneralSessionService } from '../planner/general-session.service';
import { UploadedFilesService } from '../sketches/uploads/uploaded-files.service';
import { OverlayService } from '../ui/modal/overlay.service';
import { storedDocument } from './stored-document';

type StoredPlan = Pick<
  SessionEntityBean,
  | 'directory'
  | 'fileType'
  | 'openToPublic'
  | 'pdfUrl'
  | 'publishedSessionUrl'
  | 'resourceLocation'
  | 'sessionEntityId'
  | 'title'
>;

/** The fields of a plan that are available wherever it can be printed. */
type PrintedPlan = Pick<StoredPlan, 'sessionEntityId'> &
  Partial<Pick<StoredPlan, 'pdfUrl' | 'publishedSessionUrl' | 'title'>>;

export interface PreviewInputs {
  sessionEntityId?: number;
  sessionData?: SessionEntityBean;
  canEdit?: boolean;
  generateThumbnail?: boolean;
}

/** Shortest time for which the overlay stays; ms. */
const OVERLAY_TIME = 2000;

/** Opens a plan's stored document, creates a new one, or shows a preview of its pages. */
@Service()
export class PlanPrintingService {
  private readonly settings = inject(SETTINGS);
  private readonly overlays = inject(OverlayService);
  private readonly waiting = inject(LoadingOverlayService);
  private readonly toasts = inject(ToastService);
  private readonly uploads = inject(UploadedFilesService);
  private readonly views = inject(GeneralSessionService);
  private readonly account = inject(UserAccountService);
  private readonly actions = inject(UserActionService);
  private readonly files = inject(FileOpenerService);
  private readonly alerts = inject(AlertService);

  /** Opens the document that is stored with a plan. Resolves to false if that failed. */
  async openPDF(plan: StoredPlan): Promise<boolean> {
    const opening = this.openStored(plan);
    void this.waiting.during(() => Promise.all([opening, sleep(OVERLAY_TIME)]));
    return opening;
  }

  private async openStored(plan: StoredPlan): Promise<boolean> {
    const { address, kind } = storedDocument(plan, this.settings);
    if (kind === 'conversation') {
      this.openFile(address.replaceAll(' ', '%20'));
      void this.toasts.presentToast('Downloading...');
      return true;
    }
    if (plan.openToPublic) this.views.recordSessionView(plan.sessionEntityId, 'pdf');
    if (kind === 'upload') {
      if (!(await this.openTemporaryLink(address, plan.title))) return false;
    } else if (address) this.openFile(address);
    const { notificationSummary } = this.account.currentUser();
    if (!notificationSummary?.hasUsedExportToPDF) {
      this.actions.recordUserAction('exportToPDF').subscribe();
    }
    return true;
  }

  /**
   * Opens a published plan's own document, or creates one for any other plan. Calls `report` when
   * done.
   */
  async printPDF(plan: PrintedPlan, report?: (result: 'done') => void): Promise<void> {
    const { pdfUrl, publishedSessionUrl, title } = plan;
    if (publishedSessionUrl && pdfUrl)
      await this.waiting.during(() => this.openTemporaryLink(pdfUrl, title));
    else await this.makePdf(plan.sessionEntityId);
    report?.('done');
  }

  /**
   * Replaces the document that is stored with a plan. Resolves to whether the server has stored it.
   */
  async republish(sessionEntityId: number): Promise<'uploadSuccess' | 'uploadError' | undefined> {
    return this.makePdf(sessionEntityId, true);
  }

  private readonly makePdf = shareRunningCall(
    (sessionEntityId: number, uploadPdf?: boolean) => this.openMaker(sessionEntityId, uploadPdf),
    (sessionEntityId) => sessionEntityId,
  );

  private async openMaker(sessionEntityId: number, uploadPdf = false) {
    const { PrintPdfComponent } = await import('./print-pdf/print-pdf.component');
    const { data } = await this.overlays.open<'uploadSuccess' | 'uploadError'>({
      component: PrintPdfComponent,
      componentProps: { sessionEntityId, uploadPdf, inModal: true },
      cssClass: 'printPDF',
    });
    return data;
  }

  /**
   * Shows a preview of the plan's pages, and prints them if the user asks for it. Resolves to true
   * if the user wants to edit the plan.
   */
  async showPreview(inputs: PreviewInputs, plan: PrintedPlan): Promise<boolean> {
    const { data } = await this.openPreview(inputs);
    if (data === 'print') await this.printPDF(plan);
    return data === 'editPlan';
  }

  /** Creates the picture of the plan's first page. Resolves to whether the server has stored it. */
  async makePicture(plan: SessionEntityBean): Promise<boolean> {
    this.wanted.set(plan.sessionEntityId, plan);
    return this.makeWanted(plan.sessionEntityId);
  }

  /** Plans that need a picture, by id. */
  private readonly wanted = new Map<number, SessionEntityBean>();

  /** Makes another picture if the plan was saved again while the first one was being stored. */
  private readonly makeWanted = shareRunningCall(
    async (planId: number) => {
      let isStored = false;
      for (let plan = this.wanted.get(planId); plan; plan = this.wanted.get(planId)) {
        this.wanted.delete(planId);
        const { data } = await this.openPages({ sessionData: plan, generateThumbnail: true });
        isStored = data === 'stored';
      }
      return isStored;
    },
    (planId) => planId,
  );

  private readonly openPreview = shareRunningCall(
    (inputs: PreviewInputs) => this.openPages(inputs),
    ({ sessionEntityId, sessionData }) => sessionEntityId ?? sessionData?.sessionEntityId,
  );

  private async openPages(inputs: PreviewInputs) {
    const { SessionOverviewComponent } = await import('./preview/session-overview.component');
    return this.overlays.open<'print' | 'editPlan' | 'stored'>({
      component: SessionOverviewComponent,
      componentProps: { ...inputs, inModal: true },
      ...(inputs.generateThumbnail
        ? {
            // The user can go on working meanwhile.
            cssClass: 'printPDF thumbsOnly glimpse',
            focusTrap: false,
            keyboardClose: false,
            htmlAttributes: { 'aria-label': 'Updating the plan’s picture' },
          }
        : { cssClass: 'sessionOverview', htmlAttributes: { 'aria-label': 'Print Preview' } }),
    });
  }

  /** Opens a stored document by a temporary link. */
  private readonly openTemporaryLink = shareRunningCall(
    (address: string, title?: string) => this.openBorrowed(address, title),
    (address) => address,
  );

  private async openBorrowed(address: string, title = ''): Promise<boolean> {
    const link = this.uploads.getTempUrlForSessionPdf(address, title);
    if (!link) return false;
    try {
      const { expiringUrl } = await firstValueFrom(link);
      this.openFile(expiringUrl.replace('|', '%7C'));
      return true;
    } catch {
      void this.toasts.presentToast('This document could not be opened');
      return false;
    }
  }

  private openFile(address: string): void {
    if (isNativeApp()) void this.files.previewFile(address);
    else if (!openAddress(address)) void this.alerts.offerWindow(() => openAddress(address));
  }
}
