import {
  afterNextRender,
  Component,
  computed,
  effect,
  type ElementRef,
  inject,
  Injector,
  input,
  untracked,
  viewChild,
} from '@angular/core';
import { IconComponent } from '../../../ui/icon/icon.component';
import { PlanDocument } from '../plan-document';
import { PlannerEditInlineComponent } from './planner-edit-inline.component';
import { PlannerEditingService } from './planner-editing.service';
import type { TextField } from './text-field';

/** A text on the page, as it is given, with the pencil that opens its editor in its place. */
@Component({
  selector: 'planner-text',
  imports: [IconComponent, PlannerEditInlineComponent],
  host: { '[class.in-place]': '!!inPlace()' },
  template: `
    @if (inPlace(); as target) {
      <planner-edit-inline [target]="target" />
    } @else {
      <ng-content />
      @if (plan.isEditing()) {
        <button
          #pencil
          type="button"
          class="pencil"
          [attr.aria-label]="'Edit ' + text().name"
          [class.current]="isCurrent()"
          (click)="edit($event)"
        >
          <app-icon name="fas-pencil-alt" />
        </button>
      }
    }
  `,
  styleUrl: './planner-text.component.scss',
})
export class PlannerTextComponent {
  readonly text = input.required<TextField>();

  protected readonly plan = inject(PlanDocument);
  private readonly editing = inject(PlannerEditingService);
  private readonly injector = inject(Injector);
  private readonly pencil = viewChild<ElementRef<HTMLElement>>('pencil');
  protected readonly isCurrent = computed(
    () => this.editing.editing()?.field === this.text().field,
  );
  protected readonly inPlace = computed(() => {
    const target = this.editing.editing();
    return this.isCurrent() && target?.isInPlace ? target : undefined;
  });

  constructor() {
    let wasCurrent = false;
    effect(() => {
      const isCurrent = this.isCurrent();
      if (wasCurrent && !isCurrent) untracked(() => this.takeFocusBack());
      wasCurrent = isCurrent;
    });
  }

  protected edit(event: Event): void {
    event.stopPropagation();
    this.editing.updateEditing(this.text());
  }

  /** Who ended the edit by a key goes on from here. */
  private takeFocusBack(): void {
    const restore = () => {
      if (document.activeElement === document.body) {
        this.pencil()?.nativeElement.focus({ preventScroll: true });
      }
    };
    afterNextRender(restore, { injector: this.injector });
  }
}
