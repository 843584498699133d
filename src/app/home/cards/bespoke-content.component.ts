/*
 * Shows a card for one curated folder and emits that folder when the card is pressed. The folder
 * is computed from the kind and the sport code, and while there is none the template stays empty
 * and a press emits nothing. A link whose address names the kind takes the same path as a press,
 * once the inputs are set. The module-wide set of used addresses outlives each card, so a card
 * created again does not open its folder a second time.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { Router } from '@angular/router';
import { AnalyticsService } from '../../core/analytics.service';
import type { SessionFolder } from '../../folders/session-folder';
import { curatedFolder, type CuratedKind } from './curated-folders';

/** A card that opens a folder made by Kestrova for a sport. */
@Component({
  selector: 'app-bespoke-content',
  template: `
    @if (folder()) {
      <button type="button" [class]="kind()" (click)="processClick($event)">
        @switch (kind()) {
          @case ('webinars') {
            <img src="./assets/gfx/webinar-card.png" alt="Kestrova Webinars" />
          }
          @case ('preseason') {
            <span class="words">
              <strong>Pre-season like never before</strong>
              <span>
                30 days of skill exercises and conditioning to get you through to the season in top
                condition.
              </span>
              <img class="logo" [src]="logo()" alt="" />
            </span>
            <img class="player" [src]="picture()" alt="" />
          }
          @case ('masterclass') {
            <span class="words">
              <strong>Masterclass Video Library</strong>
              <span>{{ folder()?.description }}</span>
            </span>
          }
        }
      </button>
    }
  `,
  styleUrl: './bespoke-content.component.scss',
})
export class BespokeContentComponent {
  private readonly analytics = inject(AnalyticsService);

  readonly sportCodeId = input(-1);
  readonly kind = input.required<CuratedKind>();
  readonly openContent = output<SessionFolder>();

  protected readonly folder = computed(() => curatedFolder(this.kind(), this.sportCodeId()));
  /**
   * These codes are the same three that have a pre-season folder, so the name is defined whenever
   * that card shows. A sport added there needs an entry here too, or the picture paths would
   * contain "undefined".
   */
  private readonly sport = computed(
    () => ({ 1001: 'hockey', 1009: 'rugby', 1011: 'football' })[this.sportCodeId()],
  );
  protected readonly picture = computed(
    () => `./assets/gfx/preseason/preSeason-${this.sport()}-newsfeed.png`,
  );
  protected readonly logo = computed(() =>
    this.sport() === 'hockey'
      ? './assets/gfx/preseason/kestrovaLogoWhite.svg'
      : `./assets/gfx/preseason/${this.sport()}-partner.png`,
  );

  constructor() {
    // Some links open the folder directly.
    const { url } = inject(Router);
    // Required inputs can't be read in the constructor. The microtask runs after the current
    // change detection, when kind() has its value and the parent listens to openContent.
    queueMicrotask(() => {
      const kind = this.kind();
      if (kind !== 'masterclass' && url.includes(`home/${kind}`) && !opened.has(url)) {
        opened.add(url);
        this.processClick();
      }
    });
  }

  protected processClick(event?: Event): void {
    // A press must not also reach click handlers around the card. Opening from a link passes no
    // event.
    event?.stopPropagation();
    const folder = this.folder();
    if (!folder) return;
    if (this.kind() === 'webinars') this.analytics.logEvent('viewed-webinars');
    this.openContent.emit(folder);
  }
}

/** Open the folder once for each link, although the card is created again with each feed. */
const opened = new Set<string>();
