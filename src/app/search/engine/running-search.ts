import type { AnswerThread } from '../../answers/answer-thread';
import type { Values } from '../../core/http/query';
import { emptyResults, type SearchResultItem, type SearchResults } from '../search-results';
import {
  type DrillPage,
  drillOfPage,
  planNumberIn,
  planOfPage,
  type SearchContext,
} from './found-items';
import { siteResults } from './site-results';
import { answers, type Found, type Group, type Source, sources } from './sources';

/**
 * Sends a request. Paths with a leading slash go to the main server, others to the server of this
 * app.
 */
export type Ask = <T>(path: string, query: Values) => Promise<T>;

type Item = SearchResultItem;

/**
 * A part of the search that hasn't answered yet: a source (named by its first group), or the site
 * search.
 */
export type Missing = Group | 'googleResults';

const EVERYTHING: readonly Missing[] = [
  'googleResults',
  ...sources.map(({ groups: [first] }) => first),
];

/** Groups that also receive results from the site search. */
const OF_PAGES: readonly Group[] = ['drillResults', 'sessionResults', 'answerResults'];

/**
 * A single search with its own state, so that two searches can't mix. Each group is replaced by a
 * new array when it grows, so that signals notice the change.
 */
export class RunningSearch {
  readonly results = emptyResults();
  /** Parts that haven't answered. */
  readonly missing = new Set(EVERYTHING);
  /** Parts that haven't been requested. */
  private readonly unrequested = new Set(EVERYTHING);
  /**
   * Results whose pages the site search is still loading. They are added at the end, unless their
   * page was loaded by then.
   */
  private heldBack: [Group, Item][] = [];
  private isLoadingPages = false;

  constructor(
    readonly term: string,
    private readonly context: SearchContext,
    private readonly ask: Ask,
    /** Called after each source and each page. */
    private readonly onUpdate: () => void,
  ) {}

  /** True if a source hasn't answered, so that another search may find more. */
  get hasGap(): boolean {
    return this.missing.size > 0;
  }

  /**
   * Resolves when every source has been requested. `pagesLoaded` resolves when the pages of the site
   * search are loaded, too.
   */
  async run(): Promise<{ pagesLoaded: Promise<void> }> {
    const pagesLoaded = this.loadPages(await this.findPages());
    for (const source of sources) await this.search(source);
    return { pagesLoaded };
  }

  /**
   * Takes over the earlier results of sources that didn't answer this time. The whole search then
   * counts as begun when these results were.
   */
  fillGaps(former: SearchResults): void {
    for (const { groups } of sources) {
      if (!this.missing.has(groups[0])) continue;
      this.results.startTime = former.startTime;
      for (const group of groups) Object.assign(this.results, { [group]: former[group] });
    }
  }

  private async findPages(): Promise<SearchResultItem<never>[]> {
    const { sport } = this.context;
    const query = { query: this.term, sportName: sport.sportName, start: 1, num: 10 };
    const pages = await this.tryTo('googleResults', async () => {
      const reply = await this.ask<{ items?: [] } | null>('/drills/planner/gSearch.jsp', query);
      if (reply && typeof reply !== 'object') throw new Error('The reply is no list of pages.');
      return Array.isArray(reply?.items) ? siteResults(reply.items.filter(Boolean), sport) : [];
    });
    if (pages) this.results.googleResults = pages;
    return pages ?? [];
  }

  /**
   * Returns whether an empty group may still get results. Once all sources have answered, the page
   * doesn't wait for the site search any longer, although that may still find a few.
   */
  awaits(group: Group): boolean {
    const isAsked = !sources.some(
      ({ groups }) => groups.includes(group) && this.unrequested.has(groups[0]),
    );
    const isWaiting = this.isLoadingPages && this.unrequested.size > 0;
    return !isAsked || (isWaiting && OF_PAGES.includes(group));
  }

  async searchAnswers(): Promise<void> {
    await this.search(answers);
  }

  private async search({ groups, path, query, read }: Source): Promise<void> {
    const { sport } = this.context;
    const found = await this.tryTo(groups[0], async () => {
      const list = await this.ask<never[]>(path(sport), query(this.term, sport));
      return read(list.filter(Boolean), this.term, this.context);
    });
    for (const [group, items] of Object.entries(found ?? {})) {
      this.add(group as Group, items as Item[]);
    }
    this.onUpdate();
  }

  private add(group: Group, items: readonly Item[]): void {
    const pages = new Set(this.results.googleResults.map(({ pageHref }) => pageHref));
    const list = [...this.results[group]] as Item[];
    const isKnown = (item: Item) =>
      !!item.pageHref &&
      list.some(
        ({ pageHref, title }) =>
          pageHref === item.pageHref || (group === 'drillResults' && title === item.title),
      );
    for (const item of items) {
      if (isKnown(item)) continue;
      if (this.isLoadingPages && pages.has(item.pageHref)) this.heldBack.push([group, item]);
      else list.push(item);
    }
    Object.assign(this.results, { [group]: list });
  }

  // --- The pages of the site search, loaded one at a time -------------------------------------

  private async loadPages(pages: readonly SearchResultItem<never>[]): Promise<void> {
    this.isLoadingPages = true;
    try {
      for (const page of pages) if (!this.hasRecord(page)) await this.readPage(page);
    } catch (error) {
      // Status 0 means that the device is offline, so the pages are worth another try. A missing
      // page isn't.
      if ((error as { status?: number } | undefined)?.status === 0) {
        this.missing.add('googleResults');
      }
    }
    this.isLoadingPages = false;
    for (const [group, item] of this.heldBack.splice(0)) this.add(group, [item]);
    this.onUpdate();
  }

  private hasRecord({ pageHref }: SearchResultItem<never>): boolean {
    return OF_PAGES.some((group) =>
      this.results[group].some((item) => 'pageHref' in item && item.pageHref === pageHref),
    );
  }

  private async readPage(page: SearchResultItem<never>): Promise<void> {
    const found = await this.detail(page);
    if (!found) return;
    for (const [group, items] of Object.entries(found)) {
      const key = group as Group;
      Object.assign(this.results, { [key]: [...this.results[key], ...(items as Item[])] });
    }
    this.onUpdate();
  }

  private async detail(page: SearchResultItem<never>): Promise<Found | undefined> {
    const { pageHref, type } = page;
    switch (type) {
      case 'answers': {
        const path = pageHref.slice(pageHref.indexOf('drills/'));
        if (!path.startsWith('drills/')) return undefined;
        const data = await this.record<AnswerThread>('/drills/OpenQuestion.do', { pn: `/${path}` });
        return { answerResults: [{ ...page, data }] };
      }
      case 'drills': {
        const drill = await this.record<DrillPage>(pageHref, { dec: 'dirDrill' });
        return { drillResults: [drillOfPage(page, drill, this.context)] };
      }
      case 'sessions': {
        const seId = planNumberIn(pageHref);
        if (!seId) return undefined;
        const plan = await this.record<never>('/drills/JSON/Session.do', { seId });
        return { sessionResults: [planOfPage(page, plan, this.context)] };
      }
    }
    return undefined;
  }

  /** Rejects if the server sends a text or nothing, which means that it refused. */
  private async record<T extends object>(path: string, query: Values): Promise<T> {
    const reply = await this.ask<T>(path, query);
    if (!reply || typeof reply !== 'object') throw new Error(`No record at ${path}`);
    return reply;
  }

  private async tryTo<T>(source: Missing, work: () => Promise<T>): Promise<T | undefined> {
    try {
      const found = await work();
      this.missing.delete(source);
      return found;
    } catch {
      return undefined;
    } finally {
      this.unrequested.delete(source);
    }
  }
}
