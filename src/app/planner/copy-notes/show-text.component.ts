import { Component, input } from '@angular/core';
import { ModalBarComponent } from '../../ui/modal/modal-bar.component';
import { injectClose } from '../../ui/modal/own-overlay';
import { SafePipe } from '../../ui/pipes/safe.pipe';

/** Shows one text of a drill in full. */
@Component({
  selector: 'planner-show-text',
  imports: [ModalBarComponent, SafePipe],
  template: `
    <app-modal-bar [heading]="type().toUpperCase()" (closed)="close()" />
    <div dir="auto" [innerHTML]="text() | safe: 'html'"></div>
  `,
  styleUrl: '../small-dialog.scss',
  styles: `
    :host {
      display: flex;
      height: 100%;
      flex-direction: column;
    }

    div {
      flex: 1;
      padding: var(--space-4);
      overflow-y: auto;
      overflow-wrap: anywhere;
    }
  `,
})
export class ShowTextComponent {
  readonly type = input('');
  readonly text = input('');

  protected readonly close = injectClose();
}
