/*
 * Shows the page behind a plan's public link: a spinner while the plan is being fetched or lies
 * open, then a message that says how the attempt ended. The constructor starts the first attempt
 * and the message's button starts another. Each attempt clears the outcome, waits for the opener
 * service and stores what it resolves to, and the message is looked up from that.
 */
import { Component, computed, DestroyRef, inject, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { IconComponent } from '../../ui/icon/icon.component';
import { LonePageComponent } from '../../ui/lone-page.component';
import { PageMessageComponent } from '../../ui/page-message.component';
import { type Outcome, PublishedPlanOpenerService } from './published-plan-opener.service';

/** Class of the document that lets a plan fill the whole window. */
const FULL_WINDOW = 'publishedPlan';

interface Message {
  heading: string;
  text: string;
  /** Opens the plan again; empty if that can't help. */
  button: string;
}

/**
 * The record type demands an entry for each outcome, so a new member of `Outcome` doesn't compile
 * until it has a text here.
 */
const MESSAGES: Record<Outcome, Message> = {
  gone: {
    heading: 'Error Opening Link',
    text: 'The plan may no longer be public, or the link may be incomplete. Ask the sender for a new one.',
    button: '',
  },
  unanswered: {
    heading: 'Error Opening Link',
    text: 'Kestrova could not be reached. Check your connection, then try again.',
    button: 'Try again',
  },
  locked: {
    heading: 'This session is protected',
    text: 'Ask the person who sent you the link for the passcode.',
    button: 'Enter the passcode',
  },
  document: {
    heading: 'This plan is a document',
    text: 'It is downloaded, or opens in a new window.',
    button: 'Open it again',
  },
  closed: { heading: 'You have closed this plan', text: '', button: 'Open it again' },
};

/** The page behind a plan's public link. The plan opens over it. */
@Component({
  selector: 'app-published',
  imports: [IconComponent, IonSpinner, LonePageComponent, PageMessageComponent],
  template: `
    <app-lone-page>
      @if (message(); as message) {
        <app-page-message
          [heading]="message.heading"
          [text]="message.text"
          [button]="message.button"
          (pressed)="open()"
        >
          <app-icon class="sign" name="fas-plans" />
        </app-page-message>
      } @else {
        <ion-spinner aria-label="Opening the session" />
      }
    </app-lone-page>
  `,
  styles: `
    .sign {
      color: var(--brand);
      font-size: 64px;
    }
  `,
})
export class PublishedComponent {
  private readonly opener = inject(PublishedPlanOpenerService);
  private readonly publishedId = inject(ActivatedRoute).snapshot.paramMap.get('publishedId');
  /** Undefined while the plan is opening or open. */
  private readonly outcome = signal<Outcome | undefined>(undefined);
  /**
   * Undefined while there is no outcome, which makes the template show the spinner.
   */
  protected readonly message = computed(() => {
    const outcome = this.outcome();
    return outcome && MESSAGES[outcome];
  });

  private readonly page = document.documentElement.classList;

  constructor() {
    // The class sits on the document's root element, which outlives this component, so the next
    // page would keep it without this step.
    inject(DestroyRef).onDestroy(() => this.page.remove(FULL_WINDOW));
    void this.open();
  }

  protected async open(): Promise<void> {
    if (!this.publishedId) {
      // The id is read once, so trying again can't help; the text for "gone" has no button.
      this.outcome.set('gone');
      return;
    }
    // Clearing the outcome first takes away the old message with its button, so the spinner shows
    // during a repeated attempt.
    this.outcome.set(undefined);
    this.page.add(FULL_WINDOW);
    this.outcome.set(await this.opener.openPublished(this.publishedId));
  }
}
