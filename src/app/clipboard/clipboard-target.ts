import { inject, Service } from '@angular/core';
import type { HandedItem, AddTarget } from '../item/sections';
import { ClipboardService } from './clipboard.service';

/** Adds drills and user-made items to the clipboard. */
@Service()
export class ClipboardTarget implements AddTarget {
  private readonly clipboard = inject(ClipboardService);

  async take({ drill, sketch }: HandedItem): Promise<void> {
    if (drill) await this.clipboard.addDrillToClipboard(drill);
    else if (sketch) await this.clipboard.addSketchToClipboard(sketch);
  }
}
