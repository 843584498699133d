import { Component, effect, ElementRef, inject, input, output, signal } from '@angular/core';
import { UploadWindowService } from '../../sketches/uploads/upload-window.service';
import { IconComponent } from '../../ui/icon/icon.component';
import { OverlayService } from '../../ui/modal/overlay.service';
import { closeOnBack } from '../../ui/open-parts';
import type { SessionFolder } from '../session-folder';
import { AddFolderComponent, type AddFolderResult } from './add-folder.component';

const MENU_MS = 100;

/** The round button in a folder that adds a file or a new folder. */
@Component({
  selector: 'app-add-fab',
  imports: [IconComponent],
  host: { '(document:keydown.escape)': 'showBG.set(false)' },
  template: `
    <button
      type="button"
      class="fabBackdrop"
      tabindex="-1"
      aria-hidden="true"
      [class.open]="showBG()"
      (click)="toggle()"
    ></button>
    <button
      type="button"
      class="main"
      aria-label="Add to this folder"
      [attr.aria-expanded]="showBG()"
      [class.open]="showBG()"
      (click)="toggle()"
    >
      <app-icon name="fas-plus" />
    </button>
    <div data-part class="options" [class.open]="showBG()" [inert]="!showBG()">
      <button type="button" (click)="choose('file')">
        <span>ADD<br />FILE</span><i><app-icon name="fas-file-plus" /></i>
      </button>
      <button type="button" (click)="choose('folder')">
        <span>NEW<br />FOLDER</span><i><app-icon name="fas-folder-plus" /></i>
      </button>
    </div>
  `,
  styleUrl: './add-fab.component.scss',
})
export class AddFabComponent {
  /** Id of the open folder. */
  readonly sfId = input<number>();
  readonly folder = input<SessionFolder>();
  /** Emits when a folder was created, or an upload has begun. */
  readonly added = output<void>();

  private readonly overlays = inject(OverlayService);
  private readonly uploads = inject(UploadWindowService);
  protected readonly showBG = signal(false);

  constructor() {
    closeOnBack(this.showBG, () => this.showBG.set(false));
    const host: HTMLElement = inject(ElementRef).nativeElement;
    // The open menu dims the rest of the page, which is then disabled.
    effect(() => {
      for (const part of host.parentElement?.children ?? []) {
        if (part !== host) part.toggleAttribute('inert', this.showBG());
      }
    });
  }

  protected toggle(): void {
    setTimeout(() => this.showBG.update((shown) => !shown), MENU_MS);
  }

  protected choose(what: 'file' | 'folder'): void {
    this.showBG.set(false);
    if (what === 'file') void this.addFileModal();
    else void this.addFolderModal();
  }

  private async addFileModal(): Promise<void> {
    if (await this.uploads.open(this.sfId())) this.added.emit();
  }

  private async addFolderModal(): Promise<void> {
    const { data } = await this.overlays.open<AddFolderResult>({
      component: AddFolderComponent,
      componentProps: { psfId: this.sfId() },
      cssClass: 'folder-dialog',
    });
    if (data) this.added.emit();
  }
}
