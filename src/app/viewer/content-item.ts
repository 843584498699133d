import type { BehaviorSubject, Observable } from 'rxjs';
import type { ScrollArea } from '../ui/directives/scroll-vanish.directive';

/** Kinds with a slide component of their own. Items of any other kind are shown as raw JSON. */
export type SlideKind =
  'DRILL' | 'QUESTION' | 'COMMUNITY_DRILL' | 'SKETCH' | 'SESSION' | 'SOW' | 'USER' | 'Advert';

/** One entry of the content viewer. */
export interface ContentItem<T = unknown> {
  contentType: SlideKind | (string & {});
  /**
   * The record itself, for example a drill, thread or plan. "SOW" holds a list of plans, "Advert"
   * nothing.
   */
  content?: T;
  /** The notification or activity record that led the user here, shown above the content. */
  not?: unknown;
}

/** Says from where the viewer was opened. A missing flag means false. */
export interface MoreProps {
  fromFolders?: boolean;
  fromFavourites?: boolean;
  fromSearch?: boolean;
  /** Opened from a search of the user's own plans. */
  fromMyPlanSearch?: boolean;
  fromCommunity?: boolean;
  /** The first item was opened by a link and isn't in the community page's own list. */
  urlSketch?: boolean;
  fromNewsfeed?: boolean;
  /** The items are sessions of the week. */
  isSOW?: boolean;
  fromActivity?: boolean;
  /** Path of the drills category: the address of the first drill's page up to its last "/". */
  parentFolder?: string;
  inAnswers?: boolean;
  inPlans?: boolean;
  fromRelated?: boolean;
  fromAssistant?: boolean;
  inMediaBrowser?: boolean;
  sportHub?: boolean;
  /** Hides ratings, comments and the like, as in specially designed folders. */
  noInteraction?: boolean;
  fromClipboard?: boolean;
}

/** The inputs of `VirtualContentSwiperComponent`, as `ion-nav` expects them. */
export interface ContentViewerParams extends Record<string, unknown> {
  content: ContentItem[];
  initialIndex: number;
  moreProps: MoreProps;
  /**
   * Emits the index of the shown item in the list of the page that opened the viewer. The community
   * page also emits an index here to move the viewer.
   */
  swiperListener?: BehaviorSubject<number>;
  /**
   * Emits that page's whole list each time more items were loaded or, in folders, after one was
   * deleted.
   */
  contentObservable?: Observable<ContentItem[]>;
}

/**
 * What a slide reports to the viewer: its heading and scroll area, or a request to hide or show the
 * pagination.
 */
export interface SlideRenderedEvent {
  /** May hold markup. */
  heading?: string;
  /** Missing if the slide doesn't scroll. */
  scrollArea?: ScrollArea;
  sportName?: string;
  contentType?: 'drill' | 'answer' | 'community' | 'session' | 'sow' | 'profile' | 'Advert';
  hideShowPagination?: 'hidden' | 'show';
}
