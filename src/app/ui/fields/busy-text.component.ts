import { Component, effect, ElementRef, inject, input, Renderer2 } from '@angular/core';
import { IonSpinner } from '@ionic/angular/ion-spinner';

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
    let wasBusy = false;
    effect(() => {
      const isBusy = this.busy();
      const form = host.closest('button')?.form;
      // The renderer returns the focus that a field in the form had.
      if (form && isBusy !== wasBusy) renderer.setProperty(form, 'inert', isBusy);
      wasBusy = isBusy;
    });
  }
}
