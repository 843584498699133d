/*
 * Shows an attached plan as a card with a thumbnail, a title and a button, and chooses at the
 * press who opens it. The parent does so for a plan with a `publishedSessionUrl`, told through
 * `browseMedia`; otherwise `OpenSessionService` gets the plan's `sessionEntityId`. The public
 * title wins over the plain one if it isn't empty.
 */
import { Component, inject, input, output } from '@angular/core';
import { OpenSessionService } from '../../planner/open-session.service';
import { SessionThumbComponent } from '../../ui/cards/session-thumb.component';
import type { AttachedPlan } from './attached-content.service';

/** A session plan below a message. */
@Component({
  selector: 'app-featured-session',
  imports: [SessionThumbComponent],
  template: `
    <app-session-thumb [session]="session()" size="c" />
    <div>
      <strong>{{ session().publicTitle || session().title }}</strong>
      <button type="button" (click)="open($event)">View session</button>
    </div>
  `,
  styles: `
    :host {
      display: flex;
      max-width: 480px;
      align-items: center;
      padding: var(--space-3);
      border: 1px solid var(--line);
      border-radius: var(--corner);
      background: var(--card);
      gap: var(--space-3);
      overflow-wrap: anywhere;
    }

    app-session-thumb {
      width: 16%;
      min-width: 56px;
      flex: none;
    }

    strong {
      display: block;
    }

    button {
      min-height: var(--target);
      padding: 0;
      color: var(--brand-text);
      font-weight: 700;
    }
  `,
})
export class FeaturedSessionComponent {
  private readonly plans = inject(OpenSessionService);

  readonly session = input.required<AttachedPlan>();
  /**
   * Has no payload, since the parent's binding already holds the record.
   */
  readonly browseMedia = output<void>();

  /**
   * Opens a published plan with the other items of the message, and a private one on its own page.
   */
  protected open(event: Event): void {
    // Keeps the press from click listeners on the elements around the card.
    event.stopPropagation();
    const { publishedSessionUrl, sessionEntityId } = this.session();
    // The test is for truthiness, so an empty address counts as unpublished, just like a missing
    // one.
    if (publishedSessionUrl) this.browseMedia.emit();
    else void this.plans.open(sessionEntityId);
  }
}
