import { Component } from '@angular/core';
import { IconComponent } from '../../ui/icon/icon.component';
import { injectClose } from '../../ui/modal/own-overlay';

/** The staff's menu for an item of the feed. */
@Component({
  selector: 'app-newsfeed-options',
  imports: [IconComponent],
  template: `
    <h2>Admin Only</h2>
    <button type="button" (click)="remove($event)">
      <app-icon name="far-trash-alt" />
      Remove item
    </button>
  `,
  styles: `
    :host {
      display: block;
      padding: var(--space-3) var(--space-4);
    }

    h2 {
      color: var(--ink-quiet);
      font-size: var(--text-xs);
      text-transform: uppercase;
    }

    button {
      display: flex;
      width: 100%;
      min-height: var(--target);
      align-items: center;
      color: var(--bad);
      gap: var(--space-2);
    }
  `,
})
export class NewsfeedOptionsComponent {
  private readonly close = injectClose<'remove'>();

  protected remove(event: Event): void {
    event.stopPropagation();
    void this.close('remove');
  }
}
