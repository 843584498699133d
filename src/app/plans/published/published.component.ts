import { Component, inject, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { PageMessageComponent } from '../../ui/page-message.component';
import { PublishedPlanOpenerService } from './published-plan-opener.service';

/** Where the public link of a plan leads: the plan opens over this page. */
@Component({
  selector: 'app-published',
  imports: [IonSpinner, PageMessageComponent],
  template: `
    @switch (state()) {
      @case ('error') {
        <app-page-message heading="Error Opening Link" />
      }
      @case ('closed') {
        <app-page-message
          heading="This session is closed"
          button="Open it again"
          (pressed)="open()"
        />
      }
      @default {
        <ion-spinner aria-label="Opening the session" />
      }
    }
  `,
  styles: `
    :host {
      display: grid;
      width: 100%;
      height: 100%;
      place-content: center;
      place-items: center;
      background: var(--page);
    }
  `,
})
export class PublishedComponent {
  private readonly opener = inject(PublishedPlanOpenerService);
  private readonly publishedId = inject(ActivatedRoute).snapshot.paramMap.get('publishedId');
  protected readonly state = signal<'opening' | 'error' | 'closed'>('opening');

  constructor() {
    void this.open();
  }

  protected async open(): Promise<void> {
    if (!this.publishedId) {
      this.state.set('error');
      return;
    }
    this.state.set('opening');
    // The plan takes the whole window.
    document.documentElement.classList.add('publishedPlan');
    this.state.set((await this.opener.openPublished(this.publishedId)) ? 'closed' : 'error');
  }
}
