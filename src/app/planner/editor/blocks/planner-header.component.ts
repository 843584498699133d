/*
 * Turns the layout's rows of template cells into what the template draws. From the required block,
 * rows derives one ShownCell per cell, choosing its picture address and deciding whether its text
 * can be edited. The result is a computed, so it follows changes of the block and of onDark
 * without further calls. Editable cells go through textOf, which translates the cell's template
 * settings into a text field for the planner text component.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, input } from '@angular/core';
import { SETTINGS } from '../../../core/settings';
import type { CellsBlock } from '../../../plan/layout/render-object';
import type { TemplateCell } from '../../../plan/templates/plan-template';
import { LOGO, nameOf, ORGANISATION_PICTURES } from '../../../plan/templates/template-cells';
import { SafePipe } from '../../../ui/pipes/safe.pipe';
import { PlannerTextComponent } from '../editing/planner-text.component';
import type { TextField } from '../editing/text-field';

const WHITE_LOGO = './assets/gfx/preseason/kestrovaLogoWhite.svg';

interface ShownCell {
  cell: TemplateCell;
  image: string;
  /** Undefined for a cell with a picture or a fixed heading. */
  text: TextField | undefined;
}

/** Shows the cells above or below the plan's sections, or the evaluation form. */
@Component({
  selector: 'lib-planner-header',
  imports: [NgTemplateOutlet, PlannerTextComponent, SafePipe],
  templateUrl: './planner-header.component.html',
  styleUrl: './planner-header.component.scss',
})
export class PlannerHeaderComponent {
  readonly theObject = input.required<CellsBlock>();
  readonly onDark = input(false);

  private readonly chatProduct = inject(SETTINGS).chatProduct;
  protected readonly rows = computed(() =>
    this.theObject().rows.map(({ columns }) => columns.map((cell) => this.shown(cell))),
  );

  /**
   * A cell is editable only if it has a sessionVar and no image, so a logo cell that also names a
   * variable stays a picture. The white logo replaces LOGO alone; other images keep their own
   * address on a dark ground.
   */
  private shown(cell: TemplateCell): ShownCell {
    const { image, sessionVar } = cell;
    const isTheirs = image.startsWith(ORGANISATION_PICTURES);
    return {
      cell,
      image: isTheirs
        ? this.chatProduct + image
        : image === LOGO && this.onDark()
          ? WHITE_LOGO
          : image,
      text: sessionVar && !image ? textOf(cell) : undefined,
    };
  }
}

function textOf(cell: TemplateCell) {
  const { sessionVar, htmlText, multiLine, fontSize, pdfLayout } = cell;
  return {
    field: sessionVar,
    name: nameOf(cell),
    hasLabel: !!pdfLayout.label,
    text: htmlText,
    // A small cell holds only a few words, such as a date.
    isRich: multiLine && (pdfLayout.height > 30 || pdfLayout.width >= 100),
    fontSize: fontSize || 10,
  };
}
