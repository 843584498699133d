import {
  afterNextRender,
  Component,
  computed,
  DestroyRef,
  ElementRef,
  inject,
  input,
  viewChild,
} from '@angular/core';
import { openWithHost } from '../../../core/focus/opened';
import { ToastService } from '../../../core/toast.service';
import { IconComponent } from '../../../ui/icon/icon.component';
import { RichTextComponent } from '../../../ui/rich-text/rich-text.component';
import { type EditTarget, PlannerEditingService } from './planner-editing.service';
import { lineOf } from './text-field';

/** Space between the toolbar and the window's edge (px). */
const EDGE = 8;

/** Edits a text of the plan, either in place or in the bar below the page. */
@Component({
  selector: 'planner-edit-inline',
  imports: [IconComponent, RichTextComponent],
  host: {
    '[class.in-footer]': 'inFooter()',
    '[class.rich]': 'target().isRich',
    '(keydown.escape)': 'finish($event)',
    '(click)': '$event.stopPropagation()',
  },
  templateUrl: './planner-edit-inline.component.html',
  styleUrl: './planner-edit-inline.component.scss',
})
export class PlannerEditInlineComponent {
  readonly target = input.required<EditTarget>();
  readonly inFooter = input(false);

  private readonly editing = inject(PlannerEditingService);
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  private readonly field = viewChild<ElementRef<HTMLInputElement>>('field');
  protected readonly line = computed(() => lineOf(this.target().text));
  private readonly rich = viewChild(RichTextComponent);
  protected readonly size = computed(() => (this.inFooter() ? undefined : this.target().fontSize));

  constructor() {
    openWithHost();
    const toasts = inject(ToastService);
    const destroyed = inject(DestroyRef);
    afterNextRender(() => {
      const field = this.field()?.nativeElement;
      field?.focus();
      // A number, such as a practice's time, is usually replaced.
      if (field && !isNaN(+field.value)) field.select();
      if (!this.inFooter()) return this.showTools();
      toasts.hide();
      const sizes = new ResizeObserver(() => this.showText());
      sizes.observe(this.host.closest('lib-planner')!.querySelector('.scroller')!);
      destroyed.onDestroy(() => sizes.disconnect());
    });
  }

  /** Scrolls to the text on the page, because this bar and the phone's keyboard may hide it. */
  private showText(): void {
    const text = this.host.closest('lib-planner')?.querySelector('.pencil.current');
    text?.scrollIntoView({ block: 'nearest' });
  }

  /**
   * Moves the toolbar into view: it is wider than most texts and could be cut off at the window's
   * edge.
   */
  private showTools(): void {
    const tools = this.host.querySelector<HTMLElement>('.tools');
    const window = this.host.closest('.scroller')?.getBoundingClientRect();
    if (!tools || !window) return;
    const { right, top, width } = tools.getBoundingClientRect();
    const beyond = right + EDGE - window.right;
    if (beyond > 0) {
      const scale = width / tools.offsetWidth;
      this.host.style.setProperty('--tools-left', `${-beyond / scale}px`);
    }
    if (top < window.top) tools.scrollIntoView({ block: 'nearest' });
  }

  protected typed(): void {
    const line = this.field()?.nativeElement;
    const rich = this.rich();
    this.editing.type(() => line?.value ?? rich?.markup() ?? '');
  }

  /**
   * Ends editing and adds the text to the plan. Stops the event, so that Escape doesn't close the
   * editor too.
   */
  protected finish(event?: Event): void {
    event?.stopPropagation();
    event?.preventDefault();
    this.editing.updateEditing();
  }

  /** Ends editing when the text loses the focus, but not when the user switches to another window. */
  protected left(): void {
    if (document.hasFocus() && this.editing.editing() === this.target()) this.finish();
  }
}
