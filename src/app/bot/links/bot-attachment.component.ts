import { Component, computed, input } from '@angular/core';
import type { CustomPracticeBean } from '../../core/records/custom-practice';
import type { IDrill } from '../../core/records/drill';
import type { PlanSummary } from '../../plans/published-plan';
import type { SearchResultItem } from '../../search/search-results';
import { DrillThumbComponent } from '../../ui/cards/drill-thumb.component';
import { SessionThumbComponent } from '../../ui/cards/session-thumb.component';
import { SketchThumbComponent } from '../../ui/cards/sketch-thumb.component';
import type { BotAttachment, BotVideo } from './bot-attachment';

/** The small card of a good link, with the number that the link has in the text. */
@Component({
  selector: 'app-bot-attachment',
  imports: [DrillThumbComponent, SessionThumbComponent, SketchThumbComponent],
  template: `
    <span class="number">{{ index() }}</span>
    @if (drill(); as drill) {
      <app-drill-thumb class="bgElement" size="150" [drill]="drill" [asBackground]="true" />
    } @else if (plan(); as plan) {
      <app-session-thumb class="bgElement" [session]="plan" size="c" />
    } @else if (videoPicture(); as picture) {
      <div class="bgElement video" [style.background-image]="picture"></div>
    } @else if (sketch(); as sketch) {
      <app-sketch-thumb
        class="bgElement"
        size="c"
        [customPractice]="sketch"
        [asBackground]="true"
      />
    } @else if (answer(); as answer) {
      <div class="answer">
        <span>{{ answer.title }}</span>
      </div>
    }
  `,
  styleUrl: './bot-attachment.component.scss',
})
export class BotAttachmentComponent {
  readonly attachment = input.required<BotAttachment>();
  readonly index = input(1);

  /**
   * T is asserted and not checked, so each caller must pair the type name with the right content
   * type. Reading the input here makes every computed value that calls this depend on the
   * attachment, so all of them follow when it changes.
   */
  private contentOf<T>(type: BotAttachment['type']): T | undefined {
    const attachment = this.attachment();
    return attachment.type === type ? (attachment.data.content as T | undefined) : undefined;
  }
  protected readonly drill = computed(() => this.contentOf<IDrill>('drill'));
  protected readonly plan = computed(() => this.contentOf<PlanSummary>('sessionPlan'));
  protected readonly sketch = computed(() => this.contentOf<CustomPracticeBean>('sketch'));
  protected readonly answer = computed(() => this.contentOf<SearchResultItem>('answer'));
  /**
   * Gives a CSS value, not a bare address. JSON.stringify adds the double quotes and escapes any
   * inside, so brackets in an address don't end the url early: a(1).png becomes url("a(1).png").
   * Without a video this stays undefined, and the template goes on to the sketch.
   */
  protected readonly videoPicture = computed(() => {
    const video = this.contentOf<BotVideo>('youtube');
    return video && `url(${JSON.stringify(video.thumb)})`;
  });
}
