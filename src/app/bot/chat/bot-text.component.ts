import { Component, computed, effect, ElementRef, inject, input, output } from '@angular/core';
import { sanitiseHtml } from '../../ui/sanitise';
import type { BotAttachment } from '../links/bot-attachment';
import { markdownBlocks, shownBlock, typedBlock } from '../links/reply-blocks';
import { ALL, TypedText } from './typed-text';

/** When the typing began (epoch ms), and its speed in ms per letter. */
export interface Typing {
  since: number;
  speed: number;
}

/** The text of a message, shown at once or typed letter by letter. */
@Component({
  selector: 'app-bot-text',
  template: '',
  styleUrl: './bot-text.component.scss',
  host: { dir: 'auto', '(click)': 'press($event)' },
})
export class BotTextComponent {
  /** Markdown, HTML if `isMarkup` is set, or plain text if `isTyped` is set. */
  readonly text = input.required<string>();
  readonly isMarkup = input(false);
  /** Whether the user wrote the text. It is shown as typed. */
  readonly isTyped = input(false);
  readonly attachments = input<readonly BotAttachment[]>();
  /** Number of checked links, which change in place. */
  readonly updates = input(0);
  readonly typing = input<Typing>();
  /** Emits the address of a pressed link. The browser never follows it. */
  readonly pressed = output<string>();

  private readonly page = new TypedText(inject(ElementRef).nativeElement);
  private readonly blocks = computed(() => {
    if (this.isTyped()) return [typedBlock(this.text())];
    return this.isMarkup() ? [this.text()] : markdownBlocks(this.text());
  });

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
        // Use the time, not the number of frames: hidden pages get no frames.
        this.page.typeUpTo(typing ? (Date.now() - typing.since) / typing.speed : ALL);
        if (typing) frame = requestAnimationFrame(typeOn);
      };
      typeOn();
      onCleanup(() => cancelAnimationFrame(frame));
    });
  }

  protected press(event: MouseEvent): void {
    const link = (event.target as Element).closest('a[href]');
    if (!link) return;
    event.preventDefault();
    this.pressed.emit(link.getAttribute('href') ?? '');
  }
}
