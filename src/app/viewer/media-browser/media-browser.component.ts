/*
 * Wraps the content viewer in a header derived from `relatedTo`: theme, title, icon or picture,
 * and the flags for the viewer are all computed from that one input. Whether a back button fits is
 * known only after the page has entered, when the surrounding `ion-nav` is asked. Going back pops
 * one page from that stack, whereas closing ends the whole modal.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { joinUrl } from '../../core/http/addresses';
import { SETTINGS } from '../../core/settings';
import { ProfileThumbComponent } from '../../ui/cards/profile-thumb.component';
import type { IconName } from '../../ui/icon/icon-name';
import { IconComponent } from '../../ui/icon/icon.component';
import { injectClose } from '../../ui/modal/own-overlay';
import { SafePipe } from '../../ui/pipes/safe.pipe';
import { RELATED_MODAL } from '../../ui/related/related-modal-nav.component';
import type { ContentItem } from '../content-item';
import { VirtualContentSwiperComponent } from '../virtual-content-swiper.component';
import { browserProps, headingOf, type RelatedTo } from './related-to';

/**
 * A profile has no entry, so its `icon` is undefined.
 */
const ICONS: Partial<Record<RelatedTo['type'], IconName>> = {
  answer: 'fas-comments',
  folder: 'fas-folder-open',
  notification: 'fas-bell',
};

/** Shows related items in the content viewer, under a header that says what they belong to. */
@Component({
  selector: 'app-media-browser',
  imports: [IconComponent, ProfileThumbComponent, SafePipe, VirtualContentSwiperComponent],
  host: { '[class]': 'theme()' },
  templateUrl: './media-browser.component.html',
  styleUrl: './media-browser.component.scss',
})
export class MediaBrowserComponent {
  readonly content = input<ContentItem[]>();
  readonly initialIndex = input(0);
  readonly relatedTo = input.required<RelatedTo>();

  /** Closes the whole modal, including all pages on its stack. */
  protected readonly close = injectClose();
  private readonly mainServer = inject(SETTINGS).mainServer;

  /**
   * Undefined for other types even if a folder is given, so theme, picture and icon below can rely
   * on it alone.
   */
  protected readonly folder = computed(() =>
    this.relatedTo().type === 'folder' ? this.relatedTo().folder : undefined,
  );
  protected readonly isBespoke = computed(() => !!this.folder()?.bespokeClass);
  /**
   * Becomes the class of the host element: "webinars" for a folder with that `bespokeClass`, else
   * the type, such as "folder". An empty class also falls back to the type.
   */
  protected readonly theme = computed(() => this.folder()?.bespokeClass || this.relatedTo().type);
  protected readonly heading = computed(() => headingOf(this.relatedTo()));
  protected readonly moreProps = computed(() => browserProps(this.relatedTo()));
  /**
   * Without an icon path nothing is joined, so the server's bare address never becomes a picture.
   */
  protected readonly picture = computed(() => {
    const icon = this.folder()?.icon;
    return icon && joinUrl(this.mainServer, icon);
  });
  /**
   * A specially designed folder gets no icon.
   */
  protected readonly icon = computed(() =>
    this.isBespoke() ? undefined : ICONS[this.relatedTo().type],
  );
  /** Undefined until the modal's `ion-nav` has answered. */
  protected readonly canGoBack = signal<boolean | undefined>(undefined);

  /**
   * Ionic calls this once the page is shown. Without a stack the value stays undefined rather than
   * false.
   */
  async ionViewDidEnter(): Promise<void> {
    this.canGoBack.set(await this.stack()?.canGoBack());
  }

  protected back(): void {
    void this.stack()?.pop();
  }

  /**
   * Looked up at each call and null if the page isn't in that modal, so callers use `?.`.
   */
  private stack(): HTMLIonNavElement | null {
    return document.getElementById(RELATED_MODAL) as HTMLIonNavElement | null;
  }
}
