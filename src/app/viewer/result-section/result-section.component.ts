import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, contentChild, input, output, TemplateRef } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { type CardContext, CardSliderComponent } from '../../ui/carousel/card-slider.component';
import { IconComponent } from '../../ui/icon/icon.component';
import { FeatureCardComponent } from './feature-card.component';
import { cardsOf, type ResultSection } from './result-section';

/**
 * Shows a heading with "View All" and the first cards of a group in a row. Expects a template for
 * one card.
 */
@Component({
  selector: 'app-result-section',
  imports: [
    CardSliderComponent,
    FeatureCardComponent,
    IconComponent,
    NgTemplateOutlet,
    TranslatePipe,
  ],
  templateUrl: './result-section.component.html',
  styleUrl: './result-section.component.scss',
})
export class ResultSectionComponent<T> {
  readonly section = input.required<ResultSection<T>>();
  readonly loading = input(false);
  readonly viewAll = output<void>();
  /** Emits the item's index in the whole group. */
  readonly opened = output<number>();

  protected readonly card = contentChild.required<TemplateRef<CardContext<T>>>(TemplateRef);
  protected readonly cards = computed(() => cardsOf(this.section()));
  /** Length of the row in cards of normal width; feature cards and tutorials are wider. */
  protected readonly slots = computed(() => {
    const { cardWidth } = this.section();
    const isWide = (kind: string) => kind === 'feature' || kind === 'tutorial';
    const widths = this.cards().map(({ kind }) => (isWide(kind) ? 340 : cardWidth));
    return widths.reduce((sum, width) => sum + width, 0) / cardWidth;
  });
}
