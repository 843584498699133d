/*
 * Splits the given choices into a general list and a staff section, and closes the menu with the
 * action of the clicked entry. That action is what `PlanOptionsService.choose` resolves to;
 * nothing is carried out here.
 */
import { Component, computed, input } from '@angular/core';
import { IconComponent } from '../../ui/icon/icon.component';
import { injectClose } from '../../ui/modal/own-overlay';
import type { PlanAction, PlanChoice } from './plan-choices';

/** The menu of a plan. Closes with the chosen action, which the caller carries out. */
@Component({
  selector: 'lib-planner-file-menu',
  imports: [IconComponent],
  template: `
    @for (choice of ofAll(); track choice.action) {
      <button type="button" (click)="go($event, choice.action)">
        <app-icon [name]="choice.icon" /> {{ choice.text }}
      </button>
    }
    @if (ofStaff().length) {
      <section>
        <h3>Admin Only</h3>
        @for (choice of ofStaff(); track choice.action) {
          <button type="button" (click)="go($event, choice.action)">
            <app-icon [name]="choice.icon" /> {{ choice.text }}
          </button>
        }
      </section>
    }
  `,
  styleUrl: '../../ui/menu-list.scss',
  styles: `
    section {
      margin-bottom: calc(-1 * var(--space-2));
      background: var(--page);
    }

    h3 {
      margin: 0;
      font-weight: 700;
    }
  `,
})
export class PlannerFileMenuComponent {
  readonly choices = input<PlanChoice[]>([]);

  private readonly close = injectClose<PlanAction>();
  /**
   * Entries without the flag count as general, so each choice lands in exactly one list.
   * `fileChoices` can offer `editPlan` twice, once for staff, and the split keeps the tracked
   * actions unique within each list.
   */
  protected readonly ofAll = computed(() => this.choices().filter((one) => !one.isForStaff));
  /**
   * While this is empty, the template leaves out the whole section with its heading.
   */
  protected readonly ofStaff = computed(() => this.choices().filter((one) => one.isForStaff));

  protected go(event: Event, action: PlanAction): void {
    // Keeps the click from reaching handlers on elements around the menu.
    event.stopPropagation();
    void this.close(action);
  }
}
