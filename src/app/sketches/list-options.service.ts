import { inject, Service } from '@angular/core';
import { OverlayService } from '../ui/modal/overlay.service';
import type { SketchOption } from './sketch-page/sketch-options.component';

/** The staff's menu for the list of public items. */
@Service()
export class ListOptionsService {
  private readonly overlays = inject(OverlayService);

  /** `alwaysNew`: whether the list is always loaded live. */
  async choose(event: Event, alwaysNew: boolean): Promise<SketchOption | undefined> {
    const { SketchOptionsComponent } = await import('./sketch-page/sketch-options.component');
    const inputs = { fromCommunityList: true, alwaysNew, adminAccess: true };
    return this.overlays.choose(event, SketchOptionsComponent, inputs);
  }
}
