import { Component, computed, inject, input } from '@angular/core';
import type { MovedKind } from '../../../plan/layout/moves';
import { positionKey } from '../../../plan/layout/neighbours';
import type { PlanPosition } from '../../../plan/layout/positions';
import { IconComponent } from '../../../ui/icon/icon.component';
import { MoveHandleDirective } from '../../../ui/moving/move-handle.directive';
import { MoveItems } from '../actions/move-items';
import { PlannerDragDropService } from './planner-drag-drop.service';
import { KIND_NAMES } from './spoken-position';

/** The handle of an item on the page, for moving it by dragging, with buttons or with keys. */
@Component({
  selector: 'planner-move',
  imports: [IconComponent, MoveHandleDirective],
  host: { '[attr.data-position]': 'key()' },
  template: `
    <button
      type="button"
      class="control"
      [appMoveHandle]="mover"
      [item]="position()"
      [name]="name()"
      [title]="
        'Drag to move ' +
        (which() || 'the ' + name()) +
        ', press for buttons, or use the arrow keys'
      "
      [disabled]="disabled()"
      (pointerdown)="drag($event)"
    >
      <app-icon name="far-arrows" />
    </button>
  `,
  styleUrl: '../controls.scss',
  styles: `
    button {
      cursor: grab;
      touch-action: none;
    }
  `,
})
export class PlannerMoveComponent {
  readonly type = input.required<MovedKind>();
  readonly position = input.required<PlanPosition>();
  /** Describes the item in the handle's tooltip, for example by its title. */
  readonly which = input('');
  /** Names the item, if its kind alone doesn't tell which one it is. */
  readonly itemName = input('');
  readonly disabled = input(false);

  private readonly drags = inject(PlannerDragDropService);
  private readonly moves = inject(MoveItems);
  protected readonly name = computed(() => this.itemName() || KIND_NAMES[this.type()]);
  protected readonly mover = (position: PlanPosition) => this.moves.moverOf(this.type(), position);
  protected readonly key = computed(() => positionKey(this.position()));

  protected async drag(press: PointerEvent): Promise<void> {
    if (press.button !== 0 || this.drags.dragging()) return;
    // Don't select text while dragging.
    press.preventDefault();
    const move = await this.drags.drag(press, this.type(), this.position());
    if (move) this.moves.drop(move);
  }
}
