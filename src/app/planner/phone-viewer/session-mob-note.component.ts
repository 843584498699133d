import { Component, computed, input, output } from '@angular/core';
import { truncate } from '../../core/general-utils.service';
import { noteStyleOf } from '../../plan/plan-styles';
import { IconComponent } from '../../ui/icon/icon.component';
import { SafePipe } from '../../ui/pipes/safe.pipe';
import { htmlToText } from '../../ui/texts';
import { DiagramComponent } from './diagram.component';
import { type ScrollSignal, ScrollSignals } from './scroll-signals';
import type { SessionSlide } from './session-slides';

/** A text block of a practice. The blocks of a card are stacked, and one is open at a time. */
@Component({
  selector: 'app-session-mob-note',
  imports: [DiagramComponent, IconComponent, SafePipe],
  host: { '[class.open]': 'isOpen()' },
  template: `
    @let text = note();
    @if (text.heading || index()) {
      <button
        type="button"
        class="bar"
        [class.tab]="index()"
        [attr.aria-expanded]="isOpen()"
        [attr.aria-label]="spokenName()"
        (click)="openChanged.emit(index())"
      >
        @if (style(); as style) {
          <span
            class="icon"
            [style.background-color]="style.headingBar.fillColour"
            [style.-webkit-mask-image]="'url(' + style.iconPath + ')'"
          ></span>
          {{ style.title }}
        } @else if (text.heading) {
          <span class="name" [innerHTML]="text.heading | safe: 'html'"></span>
        } @else {
          <span class="name" dir="auto">{{ firstWords() || text.columnName || '...' }}</span>
        }
        @if (index()) {
          <app-icon [name]="isOpen() ? 'fas-chevron-down' : 'fas-chevron-up'" />
        }
      </button>
    }
    @if (isOpen()) {
      <div class="body" (scroll)="signals.check($any($event.target))">
        @if (!index()) {
          <small>{{ slide().sectionLabel }}</small>
          <div class="title">
            @if (slide().title) {
              <h2 [innerHTML]="slide().title | safe: 'html'"></h2>
            }
            @if (slide().time) {
              <strong>{{ slide().time }}</strong>
            }
          </div>
        }
        @for (diagram of text.diagrams; track $index) {
          <app-session-mob-diagram [diagram]="diagram" [isActive]="isActive()" />
        }
        <div dir="auto" [innerHTML]="text.notes | safe: 'html'"></div>
        <!-- Space at the end, so that the blocks stacked below don't cover the text. -->
        <div class="covered" [style.height.px]="50 * (slide().notes.length - index())"></div>
      </div>
    }
  `,
  styles: `
    :host {
      position: absolute;
      right: 0;
      bottom: 0;
      left: 0;
      display: flex;
      height: var(--height);
      flex-direction: column;
      background: var(--card);
    }

    .bar {
      display: flex;
      height: 50px;
      flex: none;
      align-items: center;
      gap: var(--space-2);
      padding: 0 var(--space-4);
      border: 0;
      background: var(--card);
      color: var(--ink);
      font: inherit;
      font-weight: 700;
      text-align: start;
      cursor: pointer;
    }

    .tab {
      border-radius: 16px 16px 0 0;
      box-shadow: 0 -2px 8px rgb(0 0 0 / 12%);
    }

    .name {
      overflow: hidden;
      text-overflow: ellipsis;
      white-space: nowrap;
    }

    .icon {
      width: 24px;
      height: 24px;
      mask: center / contain no-repeat;
    }

    app-icon {
      flex: none;
      margin-left: auto;
      color: var(--ink-quiet);
    }

    .body {
      flex: 1;
      padding: var(--space-2) var(--space-4) 0;
      overflow-y: auto;
      overflow-wrap: anywhere;
    }

    small {
      color: var(--ink-quiet);
      font-size: var(--text-xs);
      text-transform: uppercase;
    }

    .title {
      display: flex;
      justify-content: space-between;
      gap: var(--space-3);
      margin-bottom: var(--space-3);
      font-size: var(--text-m);
    }

    h2 {
      margin: 0;
      font-size: inherit;
    }

    .body ::ng-deep :is(p, ul, ol) {
      margin: 0 0 var(--space-2);
    }

    .body ::ng-deep img {
      max-width: 100%;
      height: auto;
    }

    app-session-mob-diagram {
      --picture-shape: var(--own-shape);

      max-width: 300px;
      margin: 0 auto var(--space-3);
      overflow: hidden;
      border-radius: var(--corner);
      box-shadow: var(--shadow);
    }

    /* On a phone held sideways, the blocks follow each other and are scrolled together. */
    @media (width >= 560px) and (height < 500px) {
      :host {
        position: static;
        height: auto;
      }

      .body {
        overflow-y: visible;
      }

      .covered {
        display: none;
      }
    }
  `,
})
export class SessionMobNoteComponent {
  readonly slide = input.required<SessionSlide>();
  readonly index = input(0);
  readonly isOpen = input(false);
  /** Whether the card is on the current slide. */
  readonly isActive = input(false);
  readonly openChanged = output<number>();
  readonly scrollEvent = output<ScrollSignal>();

  protected readonly signals = new ScrollSignals((signal) => this.scrollEvent.emit(signal));
  protected readonly note = computed(() => this.slide().notes[this.index()]);
  protected readonly style = computed(() => noteStyleOf(this.note().heading));
  protected readonly firstWords = computed(() => {
    const text = htmlToText(this.note().notes).replace(/\s+/g, ' ').trim();
    return truncate(text, 60, true);
  });
  /** For a block whose button has no name. */
  protected readonly spokenName = computed(() => {
    const { heading, columnName } = this.note();
    return heading || this.firstWords() || columnName ? undefined : `Text ${this.index() + 1}`;
  });
}
