import { Component, computed, inject, input } from '@angular/core';
import { IconComponent } from '../../../ui/icon/icon.component';
import { MoveHandleDirective } from '../../../ui/moving/move-handle.directive';
import type { MovedKind } from '../../../plan/layout/moves';
import { placeKey } from '../../../plan/layout/neighbours';
import type { Place } from '../../../plan/layout/positions';
import { MoveItems } from '../actions/move-items';
import { PlannerDragDropService } from './planner-drag-drop.service';
import { KIND_NAMES } from './spoken-place';

/** The handle of an item on the page, for moving it by dragging, with buttons or with keys. */
@Component({
  selector: 'planner-move',
  imports: [IconComponent, MoveHandleDirective],
  host: { '[attr.data-place]': 'key()' },
  template: `
    <button
      type="button"
      class="control"
      [appMoveHandle]="mover"
      [item]="place()"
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
  readonly place = input.required<Place>();
  /** Describes the item in the handle's tooltip, for example by its title. */
  readonly which = input('');
  /** Names the item, if its kind alone doesn't tell which one it is. */
  readonly itemName = input('');
  readonly disabled = input(false);

  private readonly drags = inject(PlannerDragDropService);
  private readonly moves = inject(MoveItems);
  protected readonly name = computed(() => this.itemName() || KIND_NAMES[this.type()]);
  protected readonly mover = (place: Place) => this.moves.moverOf(this.type(), place);
  protected readonly key = computed(() => placeKey(this.place()));

  protected async drag(press: PointerEvent): Promise<void> {
    if (press.button !== 0 || this.drags.dragging()) return;
    // Don't select text while dragging.
    press.preventDefault();
    const move = await this.drags.drag(press, this.type(), this.place());
    if (move) this.moves.drop(move);
  }
}
