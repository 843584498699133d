/*
 * Shows the editor's page in a frame, provided that its address begins with one of the configured
 * ones. Until the first message arrives from that frame, a bar above it offers a way out. After
 * that the bar disappears, but the closing key still leads through the same question to the user.
 */
import {
  Component,
  computed,
  type ElementRef,
  inject,
  input,
  signal,
  viewChild,
} from '@angular/core';
import { DomSanitizer } from '@angular/platform-browser';
import { AlertService } from '../../core/alert.service';
import { SETTINGS } from '../../core/settings';
import { ModalBarComponent } from '../../ui/modal/modal-bar.component';
import { closeByKey, injectClose } from '../../ui/modal/own-overlay';

/** The external animation editor, in a frame that fills the window. */
@Component({
  selector: 'app-animator-iframe',
  imports: [ModalBarComponent],
  host: { '(window:message)': 'listen($event)' },
  template: `
    <!-- The editor's own button may never appear, and iPhones have no Back button. -->
    @if (!hasLoaded()) {
      <app-modal-bar heading="Animator" (closed)="leave()" />
    }
    <iframe #frame title="Animator" [src]="address()"></iframe>
  `,
  styles: `
    :host {
      display: flex;
      width: 100%;
      height: 100%;
      flex-direction: column;
    }

    iframe {
      width: 100%;
      min-height: 0;
      flex: 1;
      border: 0;
    }

    ::ng-deep ion-modal.animator {
      --max-height: none;
      --width: 100%;
      --height: 100%;
      --border-radius: 0;
      --backdrop-opacity: 0.7;
    }
  `,
})
export class AnimatorIframeComponent {
  readonly src = input.required<string>();
  private readonly alerts = inject(AlertService);
  private readonly close = injectClose();
  private readonly trust = inject(DomSanitizer);
  private readonly settings = inject(SETTINGS);
  private readonly frame = viewChild.required<ElementRef<HTMLIFrameElement>>('frame');
  /** Whether the editor has sent a message. */
  protected readonly hasLoaded = signal(false);

  /** Only the editor's own addresses may be loaded. */
  protected readonly address = computed(() => {
    const { animatorAddress, animatorTestAddress } = this.settings;
    // A setting without a value is skipped, because an empty text is a prefix of every address and
    // would let any page in.
    const isEditor = [animatorAddress, animatorTestAddress].some(
      (base) => base && this.src().startsWith(base),
    );
    // Angular rejects a plain string as the source of a frame, so the checked address has to be
    // marked explicitly. With null, the frame gets no page.
    return isEditor ? this.trust.bypassSecurityTrustResourceUrl(this.src()) : null;
  });

  constructor() {
    // The key takes the same path as the bar, so it cannot close the editor without the question.
    closeByKey(() => this.leave());
  }

  /**
   * The window also receives messages from other frames and windows. Only one from this frame
   * proves that the editor runs, whatever the message contains.
   */
  protected listen({ source }: MessageEvent): void {
    if (source === this.frame().nativeElement.contentWindow) this.hasLoaded.set(true);
  }

  /**
   * Closes only after the user has agreed; otherwise the editor stays open with its drawing.
   */
  protected async leave(): Promise<void> {
    const question = 'What you have changed is not saved yet.';
    if (await this.alerts.confirm(question, 'Close Without Saving?', 'Close', 'Go back'))
      await this.close();
  }
}
