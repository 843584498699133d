import { inject, Service } from '@angular/core';
import { Subject } from 'rxjs';
import type { IDrill } from '../../core/records/drill';
import { OverlayService } from '../../ui/modal/overlay.service';
import type { DescribedSketch } from '../description/described-item';
import { InteractionModalComponent, type InteractionResult } from './interaction-modal.component';
import type { WholeDrill } from './menu-item';

/** The drill or user-made item that the menu is for, and what the user may do with it. */
export type MenuInputs =
  | { drill: IDrill; whole?: WholeDrill }
  | { customPractice: DescribedSketch; isOwner: boolean; canCopy: boolean };

/** Opens the interaction menu as a popover at the button, or from the bottom on a phone. */
@Service()
export class InteractionMenuService {
  private readonly overlays = inject(OverlayService);
  private readonly closed = new Subject<void>();
  /** Emits when the user closes an interaction menu, but not after a demonstration. */
  readonly menuLeft = this.closed.asObservable();

  async open(
    event: Event,
    item: MenuInputs & { showOpenInCat: boolean; clipboardTutSample?: readonly IDrill[] },
    fromFeed: boolean,
  ): Promise<InteractionResult | undefined> {
    // A phone in landscape has no room for a popover above or below the button.
    const inPopover = innerWidth >= 768 && innerHeight >= 500;
    const componentProps = { ...item, inPopover };
    const modalClass = inPopover ? '' : `interactionModal${fromFeed ? ' fromNewsfeed' : ''}`;
    const { data } = await this.overlays.open<InteractionResult>(
      {
        component: InteractionModalComponent,
        componentProps,
        cssClass: `interactionPopover ${modalClass}`,
      },
      inPopover ? event : undefined,
    );
    if (!item.clipboardTutSample) this.closed.next();
    return data;
  }
}
