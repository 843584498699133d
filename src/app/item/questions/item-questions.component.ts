/*
 * Renders the questions of an item through a component that is fetched on demand, so this class
 * has no static import of it. The loader comes from ITEM_SECTIONS, loadWhenWanted governs when it
 * runs, and the template then hands the inputs on to the loaded component.
 */
import { NgComponentOutlet } from '@angular/common';
import { Component, inject, input, type Type } from '@angular/core';
import { loadWhenWanted } from '../../core/load-when-wanted';
import type { CustomPracticeBean } from '../../core/records/custom-practice';
import type { IDrill } from '../../core/records/drill';
import { ITEM_SECTIONS } from '../sections';

/** Shows the forum's questions about an item, with a field to ask one. */
@Component({
  selector: 'app-item-questions',
  imports: [NgComponentOutlet],
  template: `
    @if (isHere() && component) {
      <ng-container
        [ngComponentOutlet]="component"
        [ngComponentOutletInputs]="{
          drill: drill(),
          sketch: sketch(),
          relatedQuestions: relatedQuestions(),
        }"
      />
    }
  `,
})
export class ItemQuestionsComponent {
  private readonly load = inject(ITEM_SECTIONS).questions;

  readonly drill = input<IDrill>();
  readonly sketch = input<CustomPracticeBean>();
  readonly relatedQuestions = input<unknown[]>();

  protected component: Type<unknown> | undefined;
  /**
   * If ITEM_SECTIONS has no questions loader, component stays undefined and the template renders
   * nothing.
   */
  protected readonly isHere = loadWhenWanted(
    async () => (this.component = await this.load?.()),
    () => true,
  );
}
