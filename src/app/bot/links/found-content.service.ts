import { inject, Service } from '@angular/core';
import { RelatedNavModalService } from '../../ui/related/related-nav-modal.service';
import type { ContentItem } from '../../viewer/content-item';

/** Opens what the assistant has found, over the chat or beside it. */
@Service()
export class FoundContentService {
  private readonly related = inject(RelatedNavModalService);

  async show(content: ContentItem[], slideIndex: number): Promise<void> {
    const { RelatedModalHolderComponent } =
      await import('../../item/related/related-modal-holder.component');
    await this.related.show(RelatedModalHolderComponent, {
      content,
      slideIndex,
      fromAssistant: true,
    });
  }
}
