import { inject, Service } from '@angular/core';
import { PopoverController } from '@ionic/angular/popover-controller';
import type { SketchOption } from './sketch-page/sketch-options.component';

/** What staff can do with a whole list of public items. */
@Service()
export class ListOptionsService {
  private readonly popovers = inject(PopoverController);

  /** `alwaysNew`: the list comes fresh from the server. */
  async choose(event: Event, alwaysNew: boolean): Promise<SketchOption | undefined> {
    const { SketchOptionsComponent } = await import('./sketch-page/sketch-options.component');
    const popover = await this.popovers.create({
      component: SketchOptionsComponent,
      componentProps: { fromCommunityList: true, alwaysNew, adminAccess: true },
      event,
      mode: 'ios',
      cssClass: 'sessionOptions',
    });
    await popover.present();
    return (await popover.onDidDismiss<SketchOption>()).data;
  }
}
