import { Component } from '@angular/core';

/** Placeholders for the first three cards. */
@Component({
  selector: 'app-newsfeed-skeleton',
  host: { role: 'status', 'aria-label': 'Loading' },
  template: `
    @for (card of cards; track card) {
      <div class="card">
        <div class="shape picture"></div>
        <div class="shape line"></div>
        <div class="shape line short"></div>
        <div class="shape button"></div>
      </div>
    }
  `,
  styles: `
    .card {
      margin-bottom: var(--space-4);
      overflow: hidden;
      border: 1px solid var(--line);
      border-radius: var(--corner);
      background: var(--card);
    }

    .picture {
      height: 200px;
    }

    .line {
      width: 90%;
      height: 16px;
      margin: var(--space-3) var(--space-4) 0;
      max-width: calc(100% - 2 * var(--space-4));
    }

    .short {
      width: 75%;
    }

    .button {
      width: 25%;
      height: 28px;
      margin: var(--space-4);
      border-radius: 8px;
    }
  `,
})
export class NewsfeedSkeletonComponent {
  protected readonly cards = [1, 2, 3];
}
