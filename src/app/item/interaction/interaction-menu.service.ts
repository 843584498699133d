import { inject, Service } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { PopoverController } from '@ionic/angular/popover-controller';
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
  private readonly modals = inject(ModalController);
  private readonly popovers = inject(PopoverController);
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
    const overlay = inPopover
      ? await this.popovers.create({
          component,
          componentProps,
          event,
          mode: 'ios',
          cssClass: 'interactionPopover',
        })
      : await this.modals.create({
          component,
          componentProps,
          cssClass: `interactionPopover interactionModal${fromFeed ? ' fromNewsfeed' : ''}`,
        });
    await overlay.present();
    const { data } = await overlay.onWillDismiss<InteractionResult>();
    if (!item.clipboardTutSample) this.closed.next();
    return data;
  }
}
