import {
  afterNextRender,
  Component,
  computed,
  ElementRef,
  inject,
  input,
  signal,
  ViewEncapsulation,
} from '@angular/core';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { writeClipboard } from '../../core/device/clipboard';
import { hasShareSheet, shareOnDevice, type ShareRequest } from '../../core/device/share';
import { SETTINGS } from '../../core/settings';
import { ToastService } from '../../core/toast.service';
import { IconComponent } from '../icon/icon.component';
import { ModalBarComponent } from '../modal/modal-bar.component';
import { injectClose } from '../modal/own-overlay';
import { type CopiedLink, isInView, shareLinks } from './share-links';

/** Links for sharing, shown if the device's share sheet did not open. */
@Component({
  selector: 'lib-share-buttons',
  imports: [ModalBarComponent, IconComponent, TranslatePipe],
  host: {
    '(window:scroll)': 'checkScroll()',
    // On Escape, Ionic only closes dialogs that a press beside them closes, too.
    '(document:keydown.escape)': 'close()',
  },
  templateUrl: './share-buttons.component.html',
  styleUrl: './share-buttons.component.scss',
  encapsulation: ViewEncapsulation.None, // also styles the modal around it
})
export class ShareButtonsComponent {
  readonly shareOptions = input.required<ShareRequest & { toClipboard?: CopiedLink }>();
  /** Scroll distance in px after which the buttons stay fixed; at 0, their position decides. */
  readonly offsetOveride = input(0);

  protected readonly close = injectClose<{ didShare: true }>();
  private readonly toasts = inject(ToastService);
  private readonly texts = inject(TranslateService);
  private readonly settings = inject(SETTINGS);
  private readonly element: HTMLElement = inject(ElementRef).nativeElement;

  protected readonly links = computed(() => shareLinks(this.shareOptions(), this.settings));
  /**
   * Whether to offer the share sheet again: it only opens right after a tap, and the first tap may
   * have been too long ago.
   */
  protected readonly hasSheet = hasShareSheet();
  protected readonly socialInView = signal(true);
  private startPosition = 0;

  constructor() {
    afterNextRender(() => (this.startPosition = this.element.getBoundingClientRect().top));
  }

  protected finish(): void {
    void this.close({ didShare: true });
  }

  protected openSheet(): void {
    shareOnDevice(this.shareOptions()).then(
      () => this.finish(),
      () => undefined,
    );
  }

  protected async copyToClipboard(field: HTMLInputElement): Promise<void> {
    const link = this.shareOptions().toClipboard;
    if (!link) return;
    try {
      await writeClipboard(link.url);
      void this.toasts.presentToast(this.texts.instant('copiedToClipboard'));
    } catch {
      field.select();
      void this.toasts.presentToast(
        'The link could not be copied. It is selected: copy it by hand.',
      );
    }
  }

  protected checkScroll(): void {
    const { top, height } = this.element.getBoundingClientRect();
    const { startPosition } = this;
    const panel = { top, height, startPosition, offsetOveride: this.offsetOveride() };
    this.socialInView.update((was) => isInView(was, scrollY, panel));
  }
}
