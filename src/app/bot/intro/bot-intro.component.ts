/*
 * Shows an imitation of a chat in which one message is typed out, and closes with 'go' when the
 * user wants to try the real one or with no value from the header button. The typing display and
 * the timer that marks the intro as watched both use MS_PER_LETTER, so they must keep the same
 * speed.
 */
import { afterNextRender, Component, computed, ElementRef, inject, input } from '@angular/core';
import { UserAttributesService } from '../../account/user-attributes.service';
import type { Sport } from '../../core/sports/sport-definition';
import { sleep } from '../../core/timing';
import { IconComponent } from '../../ui/icon/icon.component';
import { injectClose } from '../../ui/modal/own-overlay';
import { BotTextComponent, type Typing } from '../chat/bot-text.component';

/** Ms per letter. */
const MS_PER_LETTER = 50;

/** Introduces the assistant of a sport to new users: a small chat that opens the real one. */
@Component({
  selector: 'app-bot-intro',
  imports: [BotTextComponent, IconComponent],
  template: `
    <header>
      <img src="./assets/gfx/bot/botIcon.svg" alt="Bot Avatar" />
      <h2>{{ sport().sportName }} Bot</h2>
      <button type="button" class="bare-button close" aria-label="Close" (click)="close()">
        <app-icon name="far-times" />
      </button>
    </header>
    <div class="content">
      <app-bot-text class="bubble" [text]="message()" [isMarkup]="true" [typing]="typing" />
    </div>
    <footer aria-hidden="true">
      <span>Ask me anything...</span>
      <img src="./assets/gfx/bot/send1.svg" alt="" />
    </footer>
    <button type="button" class="all" (click)="close('go')">
      <span class="visually-hidden">Try {{ sport().sportName }} Bot</span>
    </button>
  `,
  styleUrl: './bot-intro.component.scss',
})
export class BotIntroComponent {
  readonly sport = input.required<Sport>();

  private readonly attributes = inject(UserAttributesService);
  protected readonly close = injectClose<'go'>();
  /**
   * The typing clock starts when the component is created. Users who prefer reduced motion get no
   * typing data, but the timer in the constructor still waits the full time.
   */
  protected readonly typing: Typing | undefined = matchMedia('(prefers-reduced-motion: reduce)')
    .matches
    ? undefined
    : { since: Date.now(), speed: MS_PER_LETTER };
  /**
   * This is HTML, as the template sets isMarkup, so line breaks are tags.
   */
  protected readonly message = computed(() => {
    const { sportName = '' } = this.sport();
    return `Hi, I'm ${sportName} Bot<br/><br/>Ask me anything about ${sportName.toLowerCase()} and I'll be able to help with questions, queries or ideas!<br/><br/>Try me out!`;
  });

  constructor() {
    // Injected here because `inject` no longer works inside the later callback.
    const host: HTMLElement = inject(ElementRef).nativeElement;
    // The required `sport` input has no value yet in the constructor, and reading it there would
    // throw.
    afterNextRender(async () => {
      // Tags take no typing time: 'Bot<br/><br/>Ask' counts as 6 letters, or 300 ms.
      const letters = this.message().replace(/<[^>]+>/g, '').length;
      await sleep(letters * MS_PER_LETTER);
      // If the user has closed it before the end, it doesn't count as watched.
      if (!host.offsetWidth) return;
      // The sport name goes into the key unchanged, so each sport is remembered separately:
      // 'Hockey' gives botHockeyIntroWatched.
      this.attributes.setAttribute(`bot${this.sport().sportName}IntroWatched`, 'true');
    });
  }
}
