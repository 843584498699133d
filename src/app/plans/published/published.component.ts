import { Component, DestroyRef, inject, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { IconComponent } from '../../ui/icon/icon.component';
import { LonePageComponent } from '../../ui/lone-page.component';
import { PageMessageComponent } from '../../ui/page-message.component';
import { PublishedPlanOpenerService } from './published-plan-opener.service';

/** Class of the document that lets a plan fill the whole window. */
const FULL_WINDOW = 'publishedPlan';

/** The page behind a plan's public link. The plan opens over it. */
@Component({
  selector: 'app-published',
  imports: [IconComponent, IonSpinner, LonePageComponent, PageMessageComponent],
  template: `
    <app-lone-page>
      @switch (state()) {
        @case ('error') {
          <app-page-message
            heading="Error Opening Link"
            text="The plan may no longer be public, or the link may be incomplete. Ask the sender for a new one."
          >
            <app-icon class="sign" name="fas-plans" />
          </app-page-message>
        }
        @case ('closed') {
          <app-page-message
            heading="This session is closed"
            button="Open it again"
            (pressed)="open()"
          >
            <app-icon class="sign" name="fas-plans" />
          </app-page-message>
        }
        @default {
          <ion-spinner aria-label="Opening the session" />
        }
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
  protected readonly state = signal<'opening' | 'error' | 'closed'>('opening');

  private readonly page = document.documentElement.classList;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.page.remove(FULL_WINDOW));
    void this.open();
  }

  protected async open(): Promise<void> {
    if (!this.publishedId) {
      this.state.set('error');
      return;
    }
    this.state.set('opening');
    this.page.add(FULL_WINDOW);
    this.state.set((await this.opener.openPublished(this.publishedId)) ? 'closed' : 'error');
  }
}
