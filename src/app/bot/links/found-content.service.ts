import { inject, Service } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { OverlayService } from '../../ui/modal/overlay.service';
import { RelatedNavModalService } from '../../ui/related/related-nav-modal.service';
import type { ContentItem } from '../../viewer/content-item';

/** Opens items and pages that the assistant has found. */
@Service()
export class FoundContentService {
  private readonly nav = inject(NavController);
  private readonly overlays = inject(OverlayService);
  private readonly related = inject(RelatedNavModalService);

  /** Opens items over the chat or beside it. */
  async show(content: ContentItem[], slideIndex: number, areOwnPlans = false): Promise<void> {
    const { RelatedModalHolderComponent } =
      await import('../../item/related/related-modal-holder.component');
    await this.related.show(RelatedModalHolderComponent, {
      content,
      slideIndex,
      fromAssistant: true,
      areOwnPlans,
    });
  }

  /** Closes the chat and everything it has opened, and goes to a page. */
  async leaveFor(route: string[]): Promise<void> {
    await this.overlays.closeDownTo('botModal');
    await this.nav.navigateRoot(route);
  }
}
