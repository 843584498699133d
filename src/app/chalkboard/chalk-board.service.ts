import { inject, Service } from '@angular/core';
import { CustomPracticeBean } from '../core/records/custom-practice';
import { ToastService } from '../core/toast.service';
import { OverlayService } from '../ui/modal/overlay.service';
import type { DrawingDocument, TemplateRecord } from './board/drawing-document';
import type { ChosenTemplate } from './choose-template/choose-template.component';
import type { ChalkBoardUserParams } from './editor/open-drawing';

/** Inputs of the editor. */
interface Opening {
  cpCanvasJson?: DrawingDocument;
  customPractice?: CustomPracticeBean;
  customPracticeId?: number;
  sportCodeId?: number;
  sportName?: string;
  userParams?: ChalkBoardUserParams;
}

/** Result of closing the editor; `data` is missing if nothing was changed. */
export interface Closed {
  data?: CustomPracticeBean;
}

/** Templates of drawings that were stored without one, by the drawing's id. */
const LOST_TEMPLATES: Record<number, TemplateRecord> = {
  3586783: {
    sport: 'Netball',
    name: 'basic300x300',
    actualWidth: 483.153,
    actualHeight: 483.153,
    isNew: true,
  },
};

/** Opens the dialog for a new drawing and the editor. */
@Service()
export class ChalkBoardService {
  private readonly overlays = inject(OverlayService);
  private readonly toasts = inject(ToastService);

  /**
   * Asks for a name and a pitch, then opens the editor. Resolves to false if no pitch was chosen.
   */
  async chooseTemplate(
    sportCodeId: number,
    sportName: string,
    userParams: ChalkBoardUserParams,
  ): Promise<Closed | false> {
    const { ChooseTemplateComponent } = await import('./choose-template/choose-template.component');
    const { data: chosen } = await this.overlays.open<ChosenTemplate>({
      component: ChooseTemplateComponent,
      componentProps: { sportCodeId, sportName },
      cssClass: 'chalkModal',
    });
    if (!chosen) return false;
    return this.openEditor({
      cpCanvasJson: { template: { ...chosen.field } },
      customPractice: Object.assign(new CustomPracticeBean(), { title: chosen.title }),
      customPracticeId: -1,
      sportCodeId,
      sportName,
      userParams,
    });
  }

  /** Opens a stored drawing in the editor. Resolves to nothing if its template is missing. */
  async loadCanvasImageResponse(
    stored: DrawingDocument,
    customPracticeId: number,
    sportCodeId: number,
    sportName: string,
    customPractice: CustomPracticeBean,
    userParams: ChalkBoardUserParams,
  ): Promise<Closed | undefined> {
    const template = stored.template ?? LOST_TEMPLATES[customPracticeId];
    if (!template) {
      const message = 'Could not load canvas template from json, error in object';
      void this.toasts.presentToastWithOptions(message, '', undefined, 5000);
      return undefined;
    }
    const cpCanvasJson = { ...stored, template };
    return this.openEditor({
      cpCanvasJson,
      customPractice,
      customPracticeId,
      sportCodeId,
      sportName,
      userParams,
    });
  }

  /** Opens an editor without a sport or a drawing, for the developers' pages. */
  async doModal(): Promise<void> {
    console.log(await this.openEditor({}));
  }

  private async openEditor(opening: Opening): Promise<Closed> {
    const { ChalkBoardComponent } = await import('./editor/chalk-board.component');
    return this.overlays.open<CustomPracticeBean>({
      component: ChalkBoardComponent,
      componentProps: { ...opening },
      cssClass: 'chalkBoardModal',
      backdropDismiss: false,
    });
  }
}
