import { Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { ScrollByKeysDirective } from './directives/scroll-by-keys.directive';
import { TryAgainDirective } from './directives/try-again.directive';

/**
 * Shown where a list or page is empty or didn't load: one sentence and a button for the next step.
 * The content may add a picture or icon. `inLine` puts everything in one line, for a part of a
 * page.
 */
@Component({
  selector: 'app-page-message',
  hostDirectives: [ScrollByKeysDirective],
  imports: [IonButton, TryAgainDirective],
  template: `
    <ng-content />
    @if (inLine()) {
      <p role="status">{{ heading() }}</p>
    } @else {
      <h2>{{ heading() }}</h2>
    }
    @if (text()) {
      <p>{{ text() }}</p>
    }
    @if (button()) {
      <ion-button
        [fill]="inLine() ? 'clear' : undefined"
        [tryAgain]="button() === 'Try again'"
        (click)="pressed.emit()"
        >{{ button() }}</ion-button
      >
    }
  `,
  host: { '[class.line]': 'inLine()' },
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      align-items: center;
      gap: var(--space-3);
      max-width: 40ch;
      margin: auto;
      padding: var(--space-8) var(--space-4);
      text-align: center;
      text-wrap: balance;
    }

    :host(.line) {
      max-width: none;
      flex-direction: row;
      margin: 0;
      padding: 0;
      gap: 0;
      font-size: var(--text-s);
      text-align: start;

      ion-button {
        --padding-end: var(--space-2);
        --padding-start: var(--space-2);

        flex: none;
        margin: 0;
        font-size: inherit;
        white-space: nowrap;
      }
    }

    p {
      color: var(--ink-quiet);
    }
  `,
})
export class PageMessageComponent {
  readonly heading = input.required<string>();
  readonly text = input<string>();
  /** Label of the button; without it there is no button. */
  readonly button = input<string>();
  readonly inLine = input(false);
  readonly pressed = output<void>();
}
