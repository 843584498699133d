import { inject, Service } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { PopoverController } from '@ionic/angular/popover-controller';
import type { IDrill } from '../core/records/drill';
import type { DescribedSketch } from './description/described-item';
import type { InteractionResult } from './interaction/interaction-modal.component';

/** On what the interaction menu opens: a drill, or a user-made item with what its owner may do. */
export type MenuInputs = { showOpenInCat: boolean } & (
  { drill: IDrill } | { customPractice: DescribedSketch; isOwner: boolean; canCopy: boolean }
);

/** Opens the menus of a drill's page: at the pressed button, or from below on a phone. */
@Service()
export class PageMenusService {
  private readonly modals = inject(ModalController);
  private readonly popovers = inject(PopoverController);

  async openInteractionMenu(
    event: Event,
    item: MenuInputs,
    fromFeed: boolean,
  ): Promise<InteractionResult | undefined> {
    const { InteractionModalComponent: component } =
      await import('./interaction/interaction-modal.component');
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
    return (await overlay.onDidDismiss<InteractionResult>()).data;
  }

  /** What staff do with a drill. */
  async openDrillOptions(
    event: Event,
    drill: IDrill,
    mp4Only: boolean,
  ): Promise<'relatedContent' | undefined> {
    const { DrillOptionsMenuComponent: component } =
      await import('./options/drill-options-menu.component');
    const popover = await this.popovers.create({
      component,
      componentProps: { drill, mp4Only },
      event,
      mode: 'ios',
      cssClass: 'drillOptions',
      htmlAttributes: { 'aria-label': 'Staff options' },
    });
    await popover.present();
    return (await popover.onDidDismiss()).data;
  }
}
