import { inject, Service } from '@angular/core';
import { OverlayService } from '../ui/modal/overlay.service';
import { CustomPracticeBean } from '../core/records/custom-practice';
import { ToastService } from '../core/toast.service';
import type { DrawingDocument, TemplateRecord } from './board/drawing-document';
import type { ChosenTemplate } from './choose-template/choose-template.component';
import type { ChalkBoardUserParams } from './editor/open-drawing';

/** What an editor is opened on. */
interface Opening {
  cpCanvasJson?: DrawingDocument;
  customPractice?: CustomPracticeBean;
  customPracticeId?: number;
  sportCodeId?: number;
  sportName?: string;
  userParams?: ChalkBoardUserParams;
}

/** How the editor was closed; without a record, nothing was done in it. */
export interface Closed {
  data?: CustomPracticeBean;
}

/** Drawings that were stored without their template, with what they were drawn on. */
const LOST_TEMPLATES: Record<number, TemplateRecord> = {
  3586783: {
    sport: 'Netball',
    name: 'basic300x300',
    actualWidth: 483.153,
    actualHeight: 483.153,
    isNew: true,
  },
};

/** Opens the chalkboard's two screens. */
@Service()
export class ChalkBoardService {
  private readonly overlays = inject(OverlayService);
  private readonly toasts = inject(ToastService);

  /** Asks for a name and a pitch and begins a drawing; false when no pitch was chosen. */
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

  /** Opens a stored drawing; nothing when nobody knows what it was drawn on. */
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

  /** An editor without a sport or a drawing, for trying it out. */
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
