import { Component, computed, input, model } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { IconComponent } from '../../ui/icon/icon.component';

/** A group of results that can be shown alone. */
export interface FilterChoice<K> {
  key: K;
  /** Text of the button, with the number of items. */
  label: string;
  heading: string;
  /** Disables the button, because the group has no items. */
  isEmpty?: boolean;
}

/**
 * Lets the user choose between all groups of a page and a single one, and shows a "back" button
 * above a single one.
 */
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
  /** Key of the chosen group; undefined for all. */
  readonly selected = model<K | undefined>();
  /** Undefined if the chosen group is missing or empty, for example after a change of sport. */
  protected readonly chosen = computed(() =>
    this.choices().find(({ key, isEmpty }) => key === this.selected() && !isEmpty),
  );
}
