import { Component, computed, effect, ElementRef, inject, input, output } from '@angular/core';
import { sanitiseHtml } from '../../ui/sanitise';
import type { BotAttachment } from '../links/bot-attachment';
import { markdownBlocks, shownBlock } from '../links/reply-blocks';
import { ALL, TypedText } from './typed-text';

/** Since when a text is being typed, in epoch ms, and how long each of its letters takes. */
export interface Typing {
  since: number;
  speed: number;
}

/** The text of a message, at once or as if somebody typed it. */
@Component({
  selector: 'app-bot-text',
  template: '',
  styleUrl: './bot-text.component.scss',
  host: { '(click)': 'press($event)' },
})
export class BotTextComponent {
  /** Markdown, or markup. */
  readonly text = input.required<string>();
  readonly isMarkup = input(false);
  /** Somebody has typed it, who means each sign as it stands. */
  readonly isTyped = input(false);
  readonly attachments = input<readonly BotAttachment[]>();
  /** Counts the checks of links, which change the attachments in place. */
  readonly updates = input(0);
  readonly typing = input<Typing>();
  /** A link's address: the browser itself never follows one. */
  readonly pressed = output<string>();

  private readonly page = new TypedText(inject(ElementRef).nativeElement);
  private readonly blocks = computed(() =>
    this.isMarkup() ? [this.text()] : markdownBlocks(this.text(), this.isTyped()),
  );

  constructor() {
    effect((onCleanup) => {
      this.updates();
      const attachments = this.attachments() ?? [];
      const typing = this.typing();
      this.page.update(
        this.blocks(),
        this.isMarkup() ? sanitiseHtml : (block) => shownBlock(block, attachments),
      );
      let frame = 0;
      const typeOn = () => {
        // Hidden pages get no frames: what they missed comes with the next one.
        this.page.typeUpTo(typing ? (Date.now() - typing.since) / typing.speed : ALL);
        if (typing) frame = requestAnimationFrame(typeOn);
      };
      typeOn();
      onCleanup(() => cancelAnimationFrame(frame));
    });
  }

  protected press(event: Event): void {
    event.preventDefault();
    const address = (event.target as Element).closest('a')?.getAttribute('href');
    if (address) this.pressed.emit(address);
  }
}
