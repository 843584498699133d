import { inject, Service } from '@angular/core';
import { OverlayService } from '../../ui/modal/overlay.service';
import { Subject } from 'rxjs';
import type { IDrill } from '../../core/records/drill';
import type { DescribedSketch } from '../description/described-item';
import type { InteractionResult } from './interaction-modal.component';

/** On what the menu opens: a drill, or a user-made item with what its owner may do. */
export type MenuInputs =
  { drill: IDrill } | { customPractice: DescribedSketch; isOwner: boolean; canCopy: boolean };

/** Opens the interaction menu at the pressed button, or from below on a phone. */
@Service()
export class InteractionMenuService {
  private readonly overlays = inject(OverlayService);
  private readonly closed = new Subject<void>();
  /** The user has closed an interaction menu; demonstrations don't count. */
  readonly menuLeft = this.closed.asObservable();

  async open(
    event: Event,
    item: MenuInputs & { showOpenInCat: boolean; clipboardTutSample?: readonly IDrill[] },
    fromFeed: boolean,
  ): Promise<InteractionResult | undefined> {
    const { InteractionModalComponent: component } = await import('./interaction-modal.component');
    // Above or below the button there is no room for it on a phone on its side.
    const inPopover = innerWidth >= 768 && innerHeight >= 500;
    const componentProps = { ...item, inPopover };
    const place = inPopover ? '' : `interactionModal${fromFeed ? ' fromNewsfeed' : ''}`;
    const { data } = await this.overlays.open<InteractionResult>(
      { component, componentProps, cssClass: `interactionPopover ${place}` },
      inPopover ? event : undefined,
    );
    if (!item.clipboardTutSample) this.closed.next();
    return data;
  }
}
