import { Component, computed, input, output } from '@angular/core';
import type { SessionEntityBean } from '../../plan/session-plan';
import { SafePipe } from '../../ui/pipes/safe.pipe';
import { footerCard, infoCard } from './info-card';
import { type ScrollSignal, ScrollSignals } from './scroll-signals';

/**
 * Shows the plan's general information on the first card, or the texts from its end on the last.
 */
@Component({
  selector: 'app-session-mob-card',
  imports: [SafePipe],
  host: { '(scroll)': 'signals.check($any($event.target))' },
  template: `
    @let card = shown();
    @if (card.band; as band) {
      <p class="band" [style.background-color]="band.colour">
        <b [innerHTML]="band.text | safe: 'html'"></b>
      </p>
    }
    @if (card.title) {
      <h2 [class.end]="isFooter()" [innerHTML]="card.title | safe: 'html'"></h2>
    }
    @if (card.about; as about) {
      <div class="about">
        <div>
          @if (about.heading) {
            <p class="heading" [innerHTML]="about.heading | safe: 'html'"></p>
          }
          <small dir="auto" [innerHTML]="about.place | safe: 'html'"></small>
        </div>
        <div>
          <small [innerHTML]="about.date | safe: 'html'"></small>
          <small [innerHTML]="about.more | safe: 'html'"></small>
        </div>
      </div>
    }
    @for (block of card.blocks; track $index) {
      @if (block.caption) {
        <h3>{{ block.caption }}</h3>
      }
      <div class="text" dir="auto" [innerHTML]="block.text | safe: 'html'"></div>
    }
  `,
  styles: `
    :host {
      display: block;
      height: 100%;
      padding: var(--space-4);
      overflow-y: auto;
      overflow-wrap: anywhere;
    }

    .band {
      margin: calc(-1 * var(--space-4)) calc(-1 * var(--space-4)) var(--space-4);
      padding: var(--space-3) var(--space-4);
      color: var(--ink-inverse);
      text-shadow: 0 0 4px rgb(0 0 0 / 50%);
    }

    h2 {
      font-size: var(--text-l);
    }

    .end {
      margin-top: var(--space-8);
      text-align: center;
    }

    .about {
      display: grid;
      gap: var(--space-3);
      grid-template-columns: 2fr 1fr;

      div + div {
        text-align: end;
      }
    }

    .heading {
      text-transform: uppercase;
    }

    small {
      display: block;
      color: var(--ink-quiet);
      font-size: var(--text-s);
    }

    h3 {
      margin: var(--space-4) 0 var(--space-1);
      font-size: var(--text-s);
    }

    .text {
      margin-bottom: var(--space-3);
    }

    .text ::ng-deep img {
      max-width: 100%;
      height: auto;
    }
  `,
})
export class SessionMobCardComponent {
  readonly sessionEntityBean = input.required<SessionEntityBean>();
  readonly isFooter = input(false);
  readonly scrollEvent = output<ScrollSignal>();

  protected readonly signals = new ScrollSignals((signal) => this.scrollEvent.emit(signal));
  protected readonly shown = computed(() =>
    (this.isFooter() ? footerCard : infoCard)(this.sessionEntityBean()),
  );
}
