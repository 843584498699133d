import { inject, Service, type Type } from '@angular/core';
import { OverlayService } from '../../../ui/modal/overlay.service';

/** Opens small menus next to the pressed button. */
@Service()
export class ChalkPopoversService {
  private readonly overlays = inject(OverlayService);

  /** Resolves to the choice, or to nothing if the menu was dismissed. */
  async ask<Answer>(
    component: Type<unknown>,
    event: Event,
    componentProps: Record<string, unknown> = {},
    cssClass = '',
  ): Promise<Answer | undefined> {
    const button = event.currentTarget as Element | null;
    const htmlAttributes = { 'aria-label': button?.ariaLabel ?? 'Choices' };
    const dialog = { component, componentProps, htmlAttributes };
    const { data } = await this.overlays.open<Answer>(
      { ...dialog, cssClass: `chalkPopover ${cssClass}` },
      event,
    );
    return data;
  }
}
