import type { BehaviorSubject, Observable } from 'rxjs';
import type { ScrollArea } from '../ui/directives/scroll-vanish.directive';

/** The kinds that have a slide of their own; any other item is shown as its record. */
export type SlideKind =
  'DRILL' | 'QUESTION' | 'COMMUNITY_DRILL' | 'SKETCH' | 'SESSION' | 'SOW' | 'USER' | 'Advert';

/** One entry of the content viewer. */
export interface ContentItem<T = unknown> {
  contentType: SlideKind | (string & {});
  /** The record itself: a drill, a thread, a plan ...; "SOW" holds a list of plans, "Advert" nothing. */
  content?: T;
  /** The notification or activity record through which the user came here, shown above the content. */
  not?: unknown;
}

/** Tells the viewer and its slides where the content was opened from; an absent flag is false. */
export interface MoreProps {
  fromFolders?: boolean;
  fromOther?: boolean;
  fromFavourites?: boolean;
  fromSearch?: boolean;
  /** Found in a search of the user's own plans. */
  fromMyPlanSearch?: boolean;
  fromCommunity?: boolean;
  /** The first item was opened by link and is not part of the community page's own list. */
  urlSketch?: boolean;
  fromNewsfeed?: boolean;
  /** The items are sessions of the week. */
  isSOW?: boolean;
  fromActivity?: boolean;
  /** Path of the drills category: the first drill's page address up to its last "/". */
  parentFolder?: string;
  inAnswers?: boolean;
  inPlans?: boolean;
  fromRelated?: boolean;
  fromAssistant?: boolean;
  inMediaBrowser?: boolean;
  sportHub?: boolean;
  /** In a specially designed folder: the slides offer no ratings, comments and the like. */
  noInteraction?: boolean;
  fromClipboard?: boolean;
}

/** The inputs of `VirtualContentSwiperComponent`, as navigation stacks take them. */
export interface ContentViewerParams extends Record<string, unknown> {
  content: ContentItem[];
  initialIndex: number;
  moreProps: MoreProps;
  /** Carries the shown item's index in the opener's own list; the community page also steers by it. */
  swiperListener?: BehaviorSubject<number>;
  /** The opener's whole list each time it has grown. */
  contentObservable?: Observable<ContentItem[]>;
}

/** What a slide tells of itself once it is shown, or a wish about the pagination. */
export interface SlideRenderedEvent {
  /** May hold markup. */
  heading?: string;
  /** Absent for a slide that does not scroll. */
  scrollArea?: ScrollArea;
  sportName?: string;
  contentType?: 'drill' | 'answer' | 'community' | 'session' | 'sow' | 'profile' | 'Advert';
  hideShowPagination?: 'hidden' | 'show';
}
