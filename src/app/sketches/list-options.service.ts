import { inject, Service } from '@angular/core';
import type { SketchOption } from './sketch-page/sketch-options.component';
import { OverlayService } from '../ui/modal/overlay.service';

/** What staff can do with a whole list of public items. */
@Service()
export class ListOptionsService {
  private readonly overlays = inject(OverlayService);

  /** `alwaysNew`: the list comes fresh from the server. */
  async choose(event: Event, alwaysNew: boolean): Promise<SketchOption | undefined> {
    const { SketchOptionsComponent } = await import('./sketch-page/sketch-options.component');
    const inputs = { fromCommunityList: true, alwaysNew, adminAccess: true };
    return this.overlays.choose(event, SketchOptionsComponent, inputs);
  }
}
