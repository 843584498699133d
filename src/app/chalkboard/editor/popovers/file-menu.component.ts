/*
 * Shows the rows of a menu for the whole sheet and closes with an answer that tells the opener
 * which one was pressed. Plain rows answer with a fixed word straight away. The colour row first
 * opens a second popover, waits for it, and then closes this menu with the result.
 */
import { Component, inject, input } from '@angular/core';
import { IconComponent } from '../../../ui/icon/icon.component';
import { injectClose } from '../../../ui/modal/own-overlay';
import { defaultColors } from '../../catalogue/colours';
import { PickColourComponent } from './pick-colour.component';
import { ChalkPopoversService } from './popovers.service';

/**
 * In setColor, null is the choice "no colour", while undefined means that the picker was
 * dismissed, so the two must not be treated alike.
 */
export type FileMenuAnswer =
  'printArea' | 'clearSheet' | 'close' | { setColor: string | null | undefined };

@Component({
  selector: 'lib-file-menu',
  imports: [IconComponent],
  template: `
    <button type="button" [disabled]="isLoading()" (click)="go($event, 'printArea')">
      <app-icon name="fal-crop" /> Export/Print Mask
    </button>
    @if (canChangeColour()) {
      <button type="button" (click)="changeColor($event)">
        <app-icon name="fal-palette" /> Canvas Colour
      </button>
    }
    <button type="button" [disabled]="!canClear()" (click)="go($event, 'clearSheet')">
      <app-icon name="fal-trash-alt" /> Clear
    </button>
    <button type="button" (click)="go($event, 'close')">
      <app-icon name="fal-window-close" /> {{ canClear() ? 'Save/Exit' : 'Exit' }}
    </button>
  `,
  styleUrl: './menu-rows.scss',
})
export class FileMenuComponent {
  private readonly popovers = inject(ChalkPopoversService);
  private readonly answer = injectClose<FileMenuAnswer>();
  readonly bgColor = input('');
  readonly canChangeColour = input(false);
  readonly canClear = input(false);
  readonly isLoading = input(false);

  protected go(event: Event, answer: FileMenuAnswer): void {
    event.stopPropagation();
    void this.answer(answer);
  }

  protected async changeColor(event: Event): Promise<void> {
    // Call this before any other await: ask() reads event.currentTarget, which the browser resets
    // once the click has been dispatched.
    const setColor = await this.popovers.ask<string | null>(
      PickColourComponent,
      event,
      { current: this.bgColor(), colours: defaultColors },
      'chalkColourPicker',
    );
    await this.answer({ setColor });
  }
}
