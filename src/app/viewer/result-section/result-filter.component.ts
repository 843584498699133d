import { Component, computed, input, model } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { IconComponent } from '../../ui/icon/icon.component';

/** A group that can be shown alone. */
export interface FilterChoice<K> {
  key: K;
  /** Of its button, with the number of its items. */
  label: string;
  heading: string;
  /** There is nothing of it to show. */
  isEmpty?: boolean;
}

/** Shows all groups of a page, or one of them whole, and then the way back. */
@Component({
  selector: 'app-result-filter',
  imports: [IconComponent, TranslatePipe],
  template: `
    <div class="filters">
      <button
        type="button"
        class="pill"
        [attr.aria-pressed]="!chosen()"
        (click)="selected.set(undefined)"
      >
        All
      </button>
      @for (choice of choices(); track choice.key) {
        <button
          type="button"
          class="pill"
          [disabled]="choice.isEmpty"
          [attr.aria-pressed]="choice === chosen()"
          (click)="selected.set(choice === chosen() ? undefined : choice.key)"
        >
          {{ choice.label }}
        </button>
      }
    </div>
    @if (chosen(); as choice) {
      <div class="one">
        <button type="button" class="less" (click)="selected.set(undefined)">
          <app-icon name="far-chevron-left" /> {{ 'viewLess' | translate }}
        </button>
        <h2>{{ choice.heading }}</h2>
      </div>
    }
  `,
  styleUrls: ['../../ui/choices.scss', './result-filter.component.scss'],
})
export class ResultFilterComponent<K> {
  readonly choices = input.required<readonly FilterChoice<K>[]>();
  /** Nothing for all. */
  readonly selected = model<K | undefined>();
  /** What is left of the choice: another sport may have nothing of that group. */
  protected readonly chosen = computed(() =>
    this.choices().find(({ key, isEmpty }) => key === this.selected() && !isEmpty),
  );
}
