import { inject, Service } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { UserActionService } from '../../account/user-action.service';
import { AlertService } from '../../core/alert.service';
import { ApiService } from '../../core/api.service';
import { FeedbackService } from '../../core/diagnostics/feedback.service';
import { LoadingOverlayService } from '../../core/loading-overlay.service';
import type { CustomPracticeBean } from '../../core/records/custom-practice';
import { shareRunningCall } from '../../core/share-running-call';
import { ToastService } from '../../core/toast.service';
import { NoticeService } from '../../ui/notice.service';
import type { CropZone } from '../board/crop-area';
import { documentOf } from '../board/drawing-document';
import { loadPicture, Picture } from '../board/pictures';
import type { Box } from '../board/points';
import { isDrawn } from '../editor/export-area';
import type { OpenDrawing } from '../editor/open-drawing';
import { drawPicture } from './draw-picture';
import { OtherDevicesService } from './other-devices.service';
import { savedForm, templateOf } from './saved-form';
import { sentDrawing } from './unanswered-saves.service';

const SAVE = 'drills/SaveCustomPractice.do';
const LOGO = 'assets/gfx/chalkBoard/kestrovaLogo2.svg';
const DAY_SECONDS = 86_400;
/** Timeout for a save; ms. */
const TIMEOUT_MS = 90_000;
/** How long "Saved" is shown; ms. */
const SAVED_MS = 1500;

const NOT_DRAWN = `There has been an error whilst processing your image before we could save it,
please try again.

Unfortunately if you continue to see this error, you will need to
refresh the page before trying again and you may lose any unsaved work.

We apologise
for the inconvenience, please use the Feedback link in the top right menu to contact Kestrova for further help.`;

/** Saves drawings on the server, each with its picture. */
@Service()
export class SaveDrawingService {
  private readonly api = inject(ApiService);
  private readonly actions = inject(UserActionService);
  private readonly alerts = inject(AlertService);
  private readonly feedback = inject(FeedbackService);
  private readonly notices = inject(NoticeService);
  private readonly others = inject(OtherDevicesService);
  private readonly overlay = inject(LoadingOverlayService);
  private readonly texts = inject(TranslateService);
  private readonly toasts = inject(ToastService);

  /**
   * Saves a drawing. Resolves to its new record, or to nothing if it wasn't saved; the user has
   * then been told why.
   */
  readonly save = shareRunningCall((drawing: OpenDrawing) => this.saveOnce(drawing));

  private async saveOnce(drawing: OpenDrawing): Promise<CustomPracticeBean | undefined> {
    const { canvas, exportArea, record: former } = drawing;
    const isEmpty = !canvas.cropArea && !canvas.getObjects().some(isDrawn);
    const frame = exportArea.findCropArea();
    // The export area stays on the sheet, so a second try saves the empty drawing.
    if (isEmpty && !((former?.customPracticeId ?? -1) > 0)) {
      void this.toasts.presentToast('Nothing to save');
      return undefined;
    }
    const zone = exportArea.selectedCropZone();
    exportArea.hide();
    const record = await this.others.recordToSave(drawing);
    if (record === 'none') return undefined;
    if (record === 'unread') return this.showNotSaved();
    const saved = await this.overlay.during(async () => {
      const form = await this.formOf({ ...drawing, record }, frame.area, zone);
      return form && this.send(form, drawing);
    });
    if (!saved) return undefined;
    this.notices.show('far-save', 'chalkboard.saved', SAVED_MS);
    void this.actions.recordOnce('usedChalkboard');
    return saved;
  }

  private async formOf(drawing: OpenDrawing, area: Box, zone: CropZone) {
    const { canvas, record } = drawing;
    const { exportWidth, aspectRatio } = zone;
    try {
      const picture = drawPicture(canvas, area, exportWidth, await this.loadLogo());
      const document = { ...documentOf(canvas), template: templateOf(canvas, drawing.document) };
      return savedForm(drawing, { document, picture, exportWidth, aspectRatio });
    } catch (error) {
      console.error(error);
      const id = record?.customPracticeId ?? -1;
      void this.feedback.sendFeedback('Canvas JSON Error', `cpId=${id}\n`);
      void this.alerts.say(NOT_DRAWN, 'Error', 'Ok');
      return undefined;
    }
  }

  /**
   * Loads the logo from the main host, or else the app's own. Resolves to nothing if both fail; the
   * drawing is then saved without it.
   */
  private async loadLogo(): Promise<Picture | undefined> {
    try {
      const svg = await firstValueFrom(
        this.api.getKvText(`drills/i/v5/${LOGO}`, {}, { ttl: DAY_SECONDS }),
      );
      const image = new Image();
      // A data URL, because a canvas with an image from another host can't be exported.
      image.src = `data:image/svg+xml,${encodeURIComponent(svg)}`;
      await image.decode();
      return new Picture(image);
    } catch {
      return loadPicture(LOGO).catch(() => undefined);
    }
  }

  private async send(
    form: URLSearchParams,
    { sent, stored, keep }: OpenDrawing,
  ): Promise<CustomPracticeBean | undefined> {
    const request = this.api.postKv<CustomPracticeBean>(SAVE, form, { timeoutMs: TIMEOUT_MS });
    // Until the server answers, it may or may not have stored this version.
    sent.set(sentDrawing(form));
    await keep();
    const saved = await firstValueFrom(request).catch(() => undefined);
    const isSaved = !!saved?.customPracticeId;
    if (isSaved) stored.set(sent());
    // After any other reply, it is unknown what the server has stored.
    if (isSaved || saved === null) sent.set(undefined);
    return isSaved ? saved : this.showNotSaved();
  }

  private showNotSaved(): undefined {
    const [message, header] = ['notSaved', 'notSavedTitle'].map((key) =>
      this.texts.instant(`chalkboard.${key}`),
    );
    void this.alerts.say(message, header);
  }
}
