import { Component, effect, ElementRef, inject, input, Renderer2 } from '@angular/core';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { CONTROL, focusedField } from '../../core/focus/in-use';
import { focusWhenReady } from '../../core/focus/opened';
import { dialogsInUse } from '../../core/ionic/layers';

/**
 * Text of a button, or a spinner while its action is running. Meanwhile the button's form is inert,
 * because words that are added to it then would not be sent.
 */
@Component({
  selector: 'app-busy-text',
  imports: [IonSpinner],
  template: `
    @if (busy()) {
      <ion-spinner [attr.aria-label]="doing()" />
    } @else {
      <ng-content />
    }
  `,
  styles: ':host { display: contents; }',
})
export class BusyTextComponent {
  readonly busy = input.required<boolean>();
  readonly doing = input('Saving');

  constructor() {
    const host: HTMLElement = inject(ElementRef).nativeElement;
    const renderer = inject(Renderer2);
    effect((onCleanup) => {
      const form = this.busy() && host.closest('button')?.form;
      if (!form) return;
      const field = focusedField();
      renderer.setProperty(form, 'inert', true);
      onCleanup(() => {
        renderer.setProperty(form, 'inert', false);
        // After Enter in a field, the browser's click on the button counts as the user's last one.
        const isLost = !document.activeElement?.matches(CONTROL);
        if (field && form.contains(field) && isLost && isOpen(field)) focusWhenReady(() => field);
      });
    });
  }
}

/** Whether no dialog around the field is closing after a success. */
function isOpen(field: HTMLElement): boolean {
  const dialog = field.closest('ion-modal');
  return !dialog || dialogsInUse().some((one) => one === dialog);
}
