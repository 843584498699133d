/*
 * Draws the bar above a page that lies in an `ion-nav` within a dialog. After the first render it
 * asks that `ion-nav` whether a page lies below this one, and offers the back button only then.
 * Back leaves one page, while close ends the whole dialog. Where either button is absent, a spacer
 * fills its side, so the heading keeps its place.
 */
import { afterNextRender, Component, ElementRef, inject, input, signal } from '@angular/core';
import { ProfileThumbComponent } from '../cards/profile-thumb.component';
import { leaveStack } from '../detail-stack';
import { IconComponent } from '../icon/icon.component';
import type { ShownPerson } from '../portrait';
import { injectClose } from './own-overlay';

/** The top bar of a page in a dialog's stack: a back button, its title and a close button. */
@Component({
  selector: 'app-stack-bar',
  imports: [IconComponent, ProfileThumbComponent],
  template: `
    @if (canGoBack()) {
      <button type="button" class="bare-button" aria-label="Back" (click)="back()">
        <app-icon name="far-chevron-left" />
      </button>
    } @else {
      <span class="spacer"></span>
    }
    @if (person(); as person) {
      <app-profile-thumb [user]="person" />
    }
    <div class="words" [class.beside]="person()">
      <h1 class="one-line" [attr.translate]="person() && 'no'">{{ heading() }}</h1>
      @if (line(); as line) {
        <p>{{ line }}</p>
      }
    </div>
    @if (canClose()) {
      <button type="button" class="bare-button" aria-label="Close" (click)="close()">
        <app-icon name="far-times" />
      </button>
    } @else {
      <span class="spacer"></span>
    }
  `,
  styles: `
    :host {
      display: flex;
      min-height: 56px;
      flex: none;
      align-items: center;
      gap: var(--space-2);
      padding: env(safe-area-inset-top) var(--space-1) 0;
      background: var(--bar);
      color: var(--ink-inverse);
    }

    .bare-button {
      flex: none;
      font-size: var(--text-l);
    }

    .spacer {
      width: var(--target);
      flex: none;
    }

    app-profile-thumb {
      width: 38px;
    }

    .words {
      min-width: 0;
      flex: 1;
      text-align: center;

      &.beside {
        text-align: start;
      }
    }

    h1 {
      font-size: var(--text-m);
    }

    p {
      color: var(--ink-inverse-quiet);
      font-size: var(--text-xs);
    }
  `,
})
export class StackBarComponent {
  /**
   * With a person set, the heading counts as a name and is marked `translate="no"`.
   */
  readonly heading = input('');
  readonly line = input<string>();
  /** Person whom the page is about; their portrait is shown. */
  readonly person = input<ShownPerson>();
  readonly canClose = input(true);

  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  /** Closes the dialog with all its pages. */
  protected readonly close = injectClose();
  /**
   * False until the stack has answered, so the bar starts with the spacer.
   */
  protected readonly canGoBack = signal(false);

  constructor() {
    // The host must be in the page before `closest` can find the stack. It is asked only once, so
    // later changes to the stack don't alter the button.
    afterNextRender(async () => this.canGoBack.set(!!(await this.stack()?.canGoBack())));
  }

  /**
   * Null outside an `ion-nav`; `canGoBack` then stays false and no back button appears.
   */
  private stack(): HTMLIonNavElement | null {
    return this.host.closest('ion-nav');
  }

  protected back(): void {
    leaveStack(this.stack(), 'pop');
  }
}
