/*
 * Offers the template's column layouts as buttons with a small preview and returns the name of the
 * chosen one through close. Closing from the bar returns no name, so the opener has to handle a
 * missing answer.
 */
import { Component, input } from '@angular/core';
import type { LayoutName } from '../../../plan/layout/new-row';
import type { PracticeLayout } from '../../../plan/templates/plan-template';
import { ModalBarComponent } from '../../../ui/modal/modal-bar.component';
import { injectClose } from '../../../ui/modal/own-overlay';

/** Asks how many columns a new practice gets, if the template offers a choice. */
@Component({
  selector: 'planner-choose-columns',
  imports: [ModalBarComponent],
  template: `
    <app-modal-bar heading="Add practice row" (closed)="close()" />
    <h2>How many columns?</h2>
    @for (name of layout().order; track name) {
      <button type="button" class="choice" (click)="go(name)">
        {{ layout()[name].title }}
        <span class="preview">
          @for (width of layout()[name].columns; track $index) {
            <span [style.width.px]="300 * width"></span>
          }
        </span>
      </button>
    }
  `,
  styleUrls: ['../../small-dialog.scss', './dialogs.scss'],
  styles: `
    .preview {
      display: flex;
      margin-top: var(--space-2);

      span {
        box-sizing: border-box;
        height: 32px;
        border: 1px solid var(--line-strong);

        & + span {
          border-left: 0;
        }
      }
    }
  `,
})
export class ChooseColumnsComponent {
  /**
   * The order list decides which layouts appear and in what sequence, and each name in it must
   * have an entry in the same object. The preview multiplies column widths by 300, so a width of
   * 0.5 is drawn 150 px wide.
   */
  readonly layout = input.required<PracticeLayout>();

  protected readonly close = injectClose<LayoutName>();

  protected go(name: LayoutName): void {
    void this.close(name);
  }
}
