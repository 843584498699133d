import {
  Component,
  type ElementRef,
  inject,
  input,
  viewChild,
  ViewEncapsulation,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { pickPhoto } from '../../core/device/camera';
import { isAndroidApp, isInstalledWebApp } from '../../core/device/platform';
import { IconComponent } from '../../ui/icon/icon.component';
import { ModalBarComponent } from '../../ui/modal/modal-bar.component';
import { injectClose } from '../../ui/modal/own-overlay';
import { PendingFileRowsComponent } from './pending-file-rows.component';
import { UploaderService } from './uploader.service';

/** The upload window: files are picked, looked at and sent on their way, which goes on without it. */
@Component({
  selector: 'app-file-selector',
  imports: [IconComponent, ModalBarComponent, PendingFileRowsComponent],
  templateUrl: './file-selector.component.html',
  styleUrl: './file-selector.component.scss',
  encapsulation: ViewEncapsulation.None, // also styles the modal around it
})
export class FileSelectorComponent {
  /** The folder that gets the files; without one the server chooses. */
  readonly sessionFolderId = input<number>();

  readonly chooseAtOnce = input(false);

  private readonly uploader = inject(UploaderService);
  private readonly closeWith = injectClose<'uploading'>();
  private readonly fileInput = viewChild<ElementRef<HTMLInputElement>>('fileInput');

  protected readonly pendingFiles = this.uploader.getPendingUploads();
  protected readonly list = toSignal(this.pendingFiles);
  protected readonly showPluginButton = isInstalledWebApp() || isAndroidApp();
  protected readonly showFileDropButton = isInstalledWebApp();

  constructor() {
    this.uploader.forgetEmptyList();
  }

  ionViewDidEnter(): void {
    if (this.chooseAtOnce()) this.chooseFiles();
  }

  protected chooseFiles(): void {
    const input = this.fileInput()?.nativeElement;
    if (!input) {
      console.log('No file select');
      return;
    }
    // Else the same file, chosen again, would be no change.
    input.value = '';
    input.click();
  }

  protected select(event: Event): void {
    void this.uploader.filesSelected(event, this.sessionFolderId());
  }

  protected drop(event: DragEvent): void {
    void this.uploader.dropHandler(event, this.sessionFolderId());
  }

  protected async photograph(): Promise<void> {
    const photo = await pickPhoto().catch((error) => console.log('ERROR', error));
    if (photo) void this.uploader.camPluginSelected(photo, this.sessionFolderId());
  }

  protected upload(): void {
    void this.uploader.uploadAllFiles();
    void this.closeWith('uploading');
  }

  protected close(): void {
    this.uploader.rmAllFromPending();
    void this.closeWith();
  }
}
