import { inject, Service, type Type } from '@angular/core';
import { PopoverController } from '@ionic/angular/popover-controller';

/** Small choices beside the pressed button. */
@Service()
export class ChalkPopoversService {
  private readonly popovers = inject(PopoverController);

  /** Resolves with the choice, or with nothing when the coach pressed beside it. */
  async ask<Answer>(
    component: Type<unknown>,
    event: Event,
    componentProps: Record<string, unknown> = {},
    cssClass = '',
  ): Promise<Answer | undefined> {
    const button = event.currentTarget as Element | null;
    const popover = await this.popovers.create({
      component,
      componentProps,
      event,
      mode: 'ios',
      htmlAttributes: { 'aria-label': button?.getAttribute('aria-label') ?? 'Choices' },
      cssClass: `chalkPopover ${cssClass}`,
    });
    await popover.present();
    return (await popover.onDidDismiss<Answer>()).data;
  }

  answer(choice: unknown): void {
    void this.popovers.dismiss(choice);
  }
}
