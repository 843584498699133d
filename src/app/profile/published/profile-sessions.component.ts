/*
 * Loads and shows the published plans of one person, if the settings list that person's id. The id
 * drives the resource, the resource's value drives the section, and the template shows either the
 * section, an error with a retry button, or nothing.
 */
import { Component, computed, inject, input, resource } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ApiService } from '../../core/api.service';
import { SETTINGS } from '../../core/settings';
import { type CardPlan, SessionCardComponent } from '../../ui/cards/session-card.component';
import { PageMessageComponent } from '../../ui/page-message.component';
import type { ShownPerson } from '../../ui/portrait';
import type { ResultSection } from '../../viewer/result-section/result-section';
import { ResultSectionComponent } from '../../viewer/result-section/result-section.component';
import { PublishedItemsService } from './published-items.service';

/** A person's published plans. The server has such lists for only a few people. */
@Component({
  selector: 'app-profile-sessions',
  imports: [PageMessageComponent, SessionCardComponent, ResultSectionComponent],
  template: `
    @if (section(); as section) {
      <app-result-section [section]="section" (opened)="goToSession($event)">
        <ng-template let-plan>
          <app-session-card [session]="plan" [showShortStory]="false" />
        </ng-template>
      </app-result-section>
    } @else if (plans.error()) {
      <app-page-message
        heading="The sessions did not load."
        button="Try again"
        [inLine]="true"
        (pressed)="plans.reload()"
      />
    }
  `,
  styles: `
    app-page-message.line {
      padding-inline: var(--space-4);
    }
  `,
})
export class ProfileSessionsComponent {
  readonly user = input.required<ShownPerson>();

  private readonly api = inject(ApiService);
  private readonly items = inject(PublishedItemsService);
  private readonly authors = inject(SETTINGS).cachedPlansAccountIds;
  /**
   * Converted to a number because includes compares strictly, so the text "7" would not match 7. A
   * new user object with the same id yields an equal number and causes no second request.
   */
  private readonly id = computed(() => Number(this.user().userAccountId));
  protected readonly plans = resource({
    // Undefined keeps the resource idle: the loader does not run, and there is neither a value nor
    // an error.
    params: () => (this.authors.includes(this.id()) ? this.id() : undefined),
    loader: ({ params: id }) => this.read(id),
  });

  protected readonly section = computed((): ResultSection<CardPlan> | undefined => {
    // Reading value() after a failed load would throw, so hasValue() is asked first. The empty
    // list then lets the template reach its error branch.
    const items = this.plans.hasValue() ? this.plans.value() : [];
    if (!items.length) return undefined;
    // The limit equals the number of items, so the list never exceeds it: 7 plans have a limit of
    // 7.
    return { heading: 'Sessions', items, viewAllAbove: items.length, first: 5, cardWidth: 193 };
  });

  private async read(id: number): Promise<CardPlan[]> {
    const path = `drills/iphone/userPlans/cached-${id}.jsp`;
    const request = this.api.getKv<{ sessions?: Record<string, CardPlan | null> }>(
      path,
      {},
      { ttl: 30_000 },
    );
    const reply = await firstValueFrom(request);
    // The reply maps keys to plans, and some may be null. { a: plan, b: null } becomes [plan], and
    // a reply without sessions becomes an empty list.
    return Object.values(reply?.sessions ?? {}).filter((plan) => !!plan);
  }

  protected goToSession(index: number): void {
    const heading = { profile: this.user(), subHeading: 'SESSIONS' };
    void this.items.open('SESSION', this.section()?.items ?? [], index, heading);
  }
}
