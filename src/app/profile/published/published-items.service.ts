import { inject, Service } from '@angular/core';
import type { ShownPerson } from '../../ui/portrait';
import { RelatedNavModalService } from '../../ui/related/related-nav-modal.service';
import type { ContentItem, SlideKind } from '../../viewer/content-item';

/** Opens an item that a person has published; the user can swipe to the others in the list. */
@Service()
export class PublishedItemsService {
  private readonly related = inject(RelatedNavModalService);

  async open(
    contentType: SlideKind,
    list: readonly unknown[],
    initialIndex: number,
    { profile, subHeading }: { profile?: ShownPerson; subHeading: string },
  ): Promise<void> {
    const { MediaBrowserComponent } =
      await import('../../viewer/media-browser/media-browser.component');
    await this.related.show(MediaBrowserComponent, {
      relatedTo: { type: 'profile', profile, subHeading },
      content: list.map((content): ContentItem => ({ contentType, content })),
      initialIndex,
    });
  }
}
