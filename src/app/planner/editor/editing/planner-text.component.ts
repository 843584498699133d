import { ApplicationRef, Component, computed, inject, input } from '@angular/core';
import { IconComponent } from '../../../ui/icon/icon.component';
import { PlanDocument } from '../plan-document';
import { PlannerEditInlineComponent } from './planner-edit-inline.component';
import { PlannerEditingService } from './planner-editing.service';
import type { TextField } from './text-field';

/** Shows a text on the page, with a button that edits it in place. */
@Component({
  selector: 'planner-text',
  imports: [IconComponent, PlannerEditInlineComponent],
  host: { '[class.in-place]': '!!inPlace()' },
  template: `
    @if (inPlace(); as target) {
      <planner-edit-inline [target]="target" />
    } @else {
      <ng-content />
    }
    @if (plan.isEditing()) {
      <button
        type="button"
        class="pencil"
        [attr.aria-label]="'Edit ' + text().name"
        [class.current]="isCurrent()"
        (mousedown)="keepFocus($event)"
        (click)="edit($event)"
      >
        <app-icon name="fas-pencil-alt" />
      </button>
    }
  `,
  styleUrl: './planner-text.component.scss',
})
export class PlannerTextComponent {
  readonly text = input.required<TextField>();

  protected readonly plan = inject(PlanDocument);
  private readonly editing = inject(PlannerEditingService);
  private readonly app = inject(ApplicationRef);
  protected readonly isCurrent = computed(
    () => this.editing.editing()?.field === this.text().field,
  );
  protected readonly inPlace = computed(() => {
    const target = this.editing.editing();
    return this.isCurrent() && target?.isInPlace ? target : undefined;
  });

  /** Whether the user is writing this text in the bar below the page. */
  private isInUse(): boolean {
    return this.isCurrent() && !!document.activeElement?.closest('planner-edit-inline');
  }

  /** Leaves the focus and the cursor in the text that the user is writing. */
  protected keepFocus(event: Event): void {
    if (this.isInUse()) event.preventDefault();
  }

  protected edit(event: Event): void {
    event.stopPropagation();
    if (this.isInUse()) return;
    this.editing.updateEditing();
    // After this, `text` has what was typed until now.
    this.app.tick();
    this.editing.updateEditing(this.text());
    // The field must have the focus before the next key is pressed.
    this.app.tick();
  }
}
