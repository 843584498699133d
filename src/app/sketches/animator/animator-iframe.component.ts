import { Component, computed, inject, input } from '@angular/core';
import { DomSanitizer } from '@angular/platform-browser';
import { AlertService } from '../../core/alert.service';
import { SETTINGS } from '../../core/settings';
import { closeByKey, injectClose } from '../../ui/modal/own-overlay';

/** The external animation editor, in a frame that fills the window. */
@Component({
  selector: 'app-animator-iframe',
  template: `<iframe title="Animator" [src]="address()"></iframe>`,
  styles: `
    :host {
      display: block;
      width: 100%;
      height: 100%;
    }

    iframe {
      display: block;
      width: 100%;
      height: 100%;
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

  /** Only the editor's own addresses may be loaded. */
  protected readonly address = computed(() => {
    const { animatorAddress, animatorTestAddress } = this.settings;
    const isEditor = [animatorAddress, animatorTestAddress].some(
      (base) => base && this.src().startsWith(base),
    );
    return isEditor ? this.trust.bypassSecurityTrustResourceUrl(this.src()) : null;
  });

  constructor() {
    // An editor that doesn't load has no button to close it.
    closeByKey(() => this.leave());
  }

  private async leave(): Promise<void> {
    const question = 'What you have changed is not saved yet.';
    if (await this.alerts.confirm(question, 'Close Without Saving?', 'Close', 'Go back'))
      await this.close();
  }
}
