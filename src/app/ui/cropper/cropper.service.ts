import { inject, Service } from '@angular/core';
import type { ActionSheetButton } from '@ionic/angular';
import { ActionSheetController } from '@ionic/angular/action-sheet-controller';
import { TranslateService } from '@ngx-translate/core';
import { camera, folder, trash } from 'ionicons/icons';
import { AlertService } from '../../core/alert.service';
import { pickPhoto } from '../../core/device/camera';
import { isNativeApp } from '../../core/device/platform';
import { OverlayService } from '../modal/overlay.service';
import type { Orientation } from './crop-view';

/** Result of asking the user for a picture; `undefined` if they cancelled. */
export type CropResult =
  | {
      /** The server's reply to an upload: the new picture's address. */
      data?: string;
      /** Size in bytes of the last picture that was compressed. */
      compressedSize?: number;
      orientation?: Orientation;
      /** PNG as Base64. */
      imageData?: string;
      canvas?: HTMLCanvasElement;
    }
  | 'removeImage'
  | undefined;

/** The wanted picture. `whose` decides what happens to it: see `crop-kinds.ts`. */
export interface PictureRequest {
  updateId: number | string;
  /** Translation key of the crop dialog's title. */
  title: string;
  width: number;
  height: number;
  whose: string;
  roundCrop?: boolean;
  /** Also used for later requests that give none. */
  orientation?: Orientation;
  appName?: string;
  /** Whether there is a picture already, which the user can remove. */
  hasImage?: boolean;
  /** Name of the picture, if the caller gives one instead of letting the user choose. */
  fileName?: string;
  showPreviewCss?: string;
}

/** Inputs of the crop dialog, except the chosen picture. */
export interface CropRequest {
  updateId: number | string;
  title: string;
  width: number;
  height: number;
  whose: string;
  roundCrop: boolean;
  orientation?: Orientation;
}

export type CropInputs = CropRequest & {
  inputImage: string;
  fileName?: string;
  /** CSS class of the live preview; without it there is no preview. */
  showPreviewCss?: string;
};

type Resolve = (result: CropResult) => void;
/** Opens the crop dialog; resolves when it is closed. */
type Crop = (inputImage: string, fileName?: string) => Promise<void>;

/** Asks the user for one picture, chosen or taken, lets them crop it, and uploads or returns it. */
@Service()
export class CropperService {
  private readonly alerts = inject(AlertService);
  private readonly sheets = inject(ActionSheetController);
  private readonly overlays = inject(OverlayService);
  private readonly texts = inject(TranslateService);
  private orientation: Orientation | undefined;

  /**
   * Lets the user choose a picture through the caller's hidden file input, or crops the one at the
   * given address. The promise never settles if the user closes the crop dialog or the camera.
   */
  getImage(source: HTMLInputElement | string, wanted: PictureRequest): Promise<CropResult> {
    const { updateId, title, width, height, whose, roundCrop = false, hasImage } = wanted;
    this.orientation = wanted.orientation ?? this.orientation;
    const request: CropRequest = {
      updateId,
      title: title && this.texts.instant(title),
      width,
      height,
      whose,
      roundCrop,
      orientation: this.orientation,
    };
    return new Promise((resolve) => {
      const crop: Crop = (inputImage, name) =>
        this.openCropper(
          { ...request, inputImage, fileName: name, showPreviewCss: wanted.showPreviewCss },
          resolve,
        );
      const remove = button('Remove Image', trash, () => resolve('removeImage'));
      const takePhoto = () => void this.openCamera(crop);
      if (typeof source === 'string') {
        void crop(source, wanted.fileName);
      } else if (isNativeApp()) {
        if (hasImage) void this.ask([button('Change Photo', folder, takePhoto), remove], resolve);
        else takePhoto();
      } else {
        const fromFolder = () => this.openFileSelector(source, crop);
        const choices = [button('From Folder', folder, fromFolder)];
        if (whose !== 'voucherImage') choices.unshift(button('Take Photo', camera, takePhoto));
        if (wanted.appName === 'corvane' && hasImage) choices.push(remove);
        void this.ask(choices, resolve);
      }
    });
  }

  /** Shows the choices; resolves to nothing if the user cancels. */
  private async ask(choices: ActionSheetButton[], resolve: Resolve): Promise<void> {
    const buttons = [...choices, { text: 'Cancel', role: 'cancel', cssClass: 'center' }];
    const sheet = await this.sheets.create({
      buttons: buttons.map((one) => ({ ...one, text: this.texts.instant(one.text ?? '') })),
      backdropDismiss: false,
      htmlAttributes: { 'aria-label': 'Choose a picture' },
    });
    sheet.addEventListener('keydown', ({ key }) => {
      if (key === 'Escape') void sheet.dismiss(undefined, 'cancel');
    });
    await sheet.present();
    const { role } = await sheet.onDidDismiss();
    if (role === 'cancel' || role === 'backdrop') resolve(undefined);
  }

  private async openCamera(crop: Crop): Promise<void> {
    const photo = await (isNativeApp()
      ? pickPhoto((message) => this.alerts.say(message))
      : this.useWebcam());
    if (!photo) return;
    await crop(photo, `device_${Date.now()}_${photo.slice(photo.lastIndexOf('/') + 1)}`);
    URL.revokeObjectURL(photo);
  }

  private async useWebcam(): Promise<string | undefined> {
    const { WebcamComponent } = await import('./webcam.component');
    const dialog = { component: WebcamComponent, cssClass: 'cropper-modal' };
    return (await this.overlays.open<string>(dialog)).data;
  }

  private openFileSelector(fileSelect: HTMLInputElement, crop: Crop): void {
    fileSelect.value = '';
    // Replaces the last listener, so that there is only one, however often the dialog is opened.
    fileSelect.onchange = () => {
      for (const file of fileSelect.files ?? []) {
        const address = URL.createObjectURL(file);
        void crop(address, file.name).then(() => URL.revokeObjectURL(address));
      }
    };
    fileSelect.click();
  }

  private async openCropper(componentProps: CropInputs, resolve: Resolve): Promise<void> {
    const { CropperComponent } = await import('./cropper.component');
    const { data } = await this.overlays.open<Exclude<CropResult, string>>({
      component: CropperComponent,
      componentProps,
      cssClass: 'cropper-modal',
    });
    if (data && data.data !== '') resolve(data);
  }
}

function button(text: string, icon: string, handler: () => void): ActionSheetButton {
  return { text, icon, handler, cssClass: 'center' };
}
