import { Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { ScrollByKeysDirective } from './directives/scroll-by-keys.directive';
import { TryAgainDirective } from './directives/try-again.directive';

/**
 * The empty and the failed face of a list or page: one sentence and the next step.
 * A picture or icon may stand in the content.
 */
@Component({
  selector: 'app-page-message',
  hostDirectives: [ScrollByKeysDirective],
  imports: [IonButton, TryAgainDirective],
  template: `
    <ng-content />
    <h2>{{ heading() }}</h2>
    @if (text()) {
      <p>{{ text() }}</p>
    }
    @if (button()) {
      <ion-button [tryAgain]="button() === 'Try again'" (click)="pressed.emit()">{{
        button()
      }}</ion-button>
    }
  `,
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

    p {
      color: var(--ink-quiet);
    }
  `,
})
export class PageMessageComponent {
  readonly heading = input.required<string>();
  readonly text = input<string>();
  /** The label of the next step; without one there is no button. */
  readonly button = input<string>();
  readonly pressed = output<void>();
}
