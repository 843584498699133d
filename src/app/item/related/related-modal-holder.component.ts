/*
 * Turns whichever list it was given into the uniform items that the viewer takes, and derives a
 * heading from the drill or sketch they belong to. Callers set the inputs when they open the
 * modal. Items, title and viewer settings are computed from these, so they follow when an input
 * changes.
 */
import { Component, computed, input } from '@angular/core';
import { IonBackButton } from '@ionic/angular/ion-back-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatePipe } from '@ngx-translate/core';
import type { CustomPracticeBean } from '../../core/records/custom-practice';
import type { IDrill } from '../../core/records/drill';
import { DrillThumbComponent } from '../../ui/cards/drill-thumb.component';
import { SketchThumbComponent } from '../../ui/cards/sketch-thumb.component';
import { IconComponent } from '../../ui/icon/icon.component';
import { injectClose } from '../../ui/modal/own-overlay';
import { CapitalizeWordsPipe } from '../../ui/pipes/capitalize-words.pipe';
import { htmlToText } from '../../ui/texts';
import type { ContentItem, MoreProps } from '../../viewer/content-item';
import { VirtualContentSwiperComponent } from '../../viewer/virtual-content-swiper.component';

/** Shows related content, or the assistant's results, in the viewer under a header of its own. */
@Component({
  selector: 'app-related-modal',
  imports: [
    CapitalizeWordsPipe,
    DrillThumbComponent,
    IconComponent,
    IonBackButton,
    IonButtons,
    IonHeader,
    IonToolbar,
    SketchThumbComponent,
    TranslatePipe,
    VirtualContentSwiperComponent,
  ],
  templateUrl: './related-modal-holder.component.html',
  styleUrl: './related-modal-holder.component.scss',
})
export class RelatedModalHolderComponent {
  protected readonly close = injectClose();

  readonly drill = input<IDrill>();
  readonly sketch = input<CustomPracticeBean>();
  readonly relatedDrills = input<IDrill[]>();
  readonly sessions = input<unknown[]>();
  readonly relatedQuestions = input<unknown[]>();
  readonly slideIndex = input(0);
  readonly fromAssistant = input(false);
  /** Whether the items are plans of the user, whose pages then have the buttons to use them. */
  readonly areOwnPlans = input(false);
  /**
   * Items that already carry their content type, used only if none of the three lists above is
   * set.
   */
  readonly content = input<ContentItem[]>([]);

  /**
   * An empty title counts as missing, so the search goes on from pracTitle to practiceTitle and
   * then to the title of the sketch.
   */
  protected readonly title = computed(() =>
    htmlToText(this.drill()?.pracTitle || this.drill()?.practiceTitle || this.sketch()?.title),
  );
  protected readonly items = computed<ContentItem[]>(() => {
    // The order decides which list wins if several are set: drills, then sessions, then questions.
    const kinds = [
      ['DRILL', this.relatedDrills()],
      ['SESSION', this.sessions()],
      ['QUESTION', this.relatedQuestions()],
    ] as const;
    // An empty array is truthy and therefore still wins, giving an empty viewer instead of falling
    // back to content. With no list at all, the empty tuple leaves both names undefined.
    const [contentType, list] = kinds.find(([, records]) => records) ?? [];
    // Two sessions, with relatedDrills undefined, become two items of type SESSION in the same
    // order, so slideIndex still points at the pressed card.
    return list?.map((content) => ({ contentType, content }) as ContentItem) ?? this.content();
  });
  protected readonly viewerProps = computed<MoreProps>(() => ({
    fromRelated: true,
    fromAssistant: this.fromAssistant(),
    fromMyPlanSearch: this.areOwnPlans(),
  }));
}
