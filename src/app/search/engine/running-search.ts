import type { AnswerThread } from '../../answers/answer-thread';
import type { Values } from '../../core/http/query';
import { emptyResults, type SearchResultItem } from '../search-results';
import {
  type DrillPage,
  drillOfPage,
  planNumberIn,
  planOfPage,
  type Surroundings,
} from './found-items';
import { siteResults } from './site-results';
import { answers, type Found, type Group, type Source, sources } from './sources';

/** Asks a path of the main server, or of this deployment's own where it has no leading slash. */
export type Ask = <T>(path: string, query: Values) => Promise<T>;

type Item = SearchResultItem;

const ALL = sources.flatMap(({ groups }) => groups).length;

/** To which pages of the site add. */
const OF_PAGES: readonly Group[] = ['drillResults', 'sessionResults', 'answerResults'];

/**
 * One search on its way. Everything that belongs to it is held here, so that two of them can never
 * mix. Groups are replaced, not added to: whoever shows one sees that it has grown.
 */
export class RunningSearch {
  readonly results = emptyResults();
  /** Some source did not answer: another search may find more. */
  hasGap = false;
  /** Matches that the walk over the site's pages is about to bring in full. */
  private heldBack: [Group, Item][] = [];
  private isWalking = false;
  private readonly asked = new Set<Group>();

  constructor(
    readonly term: string,
    private readonly around: Surroundings,
    private readonly ask: Ask,
    /** Told after every source and every page. */
    private readonly grown: () => void,
  ) {}

  /** Ends when every source was asked; pages of the site search may still be on their way. */
  async run(): Promise<{ walk: Promise<void> }> {
    const { sport } = this.around;
    const query = { query: this.term, sportName: sport.sportName, start: 1, num: 10 };
    const reply = await this.tryTo(() =>
      this.ask<{ items?: [] } | null>('/drills/planner/gSearch.jsp', query),
    );
    if (reply && typeof reply !== 'object') this.hasGap = true;
    const pages = Array.isArray(reply?.items) ? siteResults(reply.items, sport) : [];
    this.results.googleResults = pages;
    const walk = this.walk(pages);
    for (const source of sources) await this.search(source);
    return { walk };
  }

  /**
   * Whether something may still come to a group that is empty now. Once every source has answered,
   * nobody waits for the last pages.
   */
  awaits(group: Group): boolean {
    const isWaiting = this.isWalking && this.asked.size < ALL;
    return !this.asked.has(group) || (isWaiting && OF_PAGES.includes(group));
  }

  async searchAnswers(): Promise<void> {
    await this.search(answers);
  }

  private async search({ groups, path, query, read }: Source): Promise<void> {
    const { sport } = this.around;
    const found = await this.tryTo(async () => {
      const list = await this.ask<never[]>(path(sport), query(this.term, sport));
      return read(list.filter(Boolean), this.term, this.around);
    });
    for (const group of groups) this.asked.add(group);
    for (const [group, items] of Object.entries(found ?? {})) {
      this.add(group as Group, items as Item[]);
    }
    this.grown();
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
      if (this.isWalking && pages.has(item.pageHref)) this.heldBack.push([group, item]);
      else list.push(item);
    }
    Object.assign(this.results, { [group]: list });
  }

  // --- The pages of the site search, read one at a time ---------------------------------------

  private async walk(pages: readonly SearchResultItem<never>[]): Promise<void> {
    this.isWalking = true;
    try {
      for (const page of pages) await this.readPage(page);
    } catch (error) {
      // A page that is gone stays so; without a connection there is more to find.
      if ((error as { status?: number } | undefined)?.status === 0) this.hasGap = true;
    }
    this.isWalking = false;
    for (const [group, item] of this.heldBack.splice(0)) this.add(group, [item]);
    this.grown();
  }

  private async readPage(page: SearchResultItem<never>): Promise<void> {
    const found = await this.detail(page);
    if (!found) return;
    for (const [group, items] of Object.entries(found)) {
      const key = group as Group;
      Object.assign(this.results, { [key]: [...this.results[key], ...(items as Item[])] });
    }
    this.grown();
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
        return { drillResults: [drillOfPage(page, drill, this.around)] };
      }
      case 'sessions': {
        const seId = planNumberIn(pageHref);
        if (!seId) return undefined;
        const plan = await this.record<never>('/drills/JSON/Session.do', { seId });
        return { sessionResults: [planOfPage(page, plan, this.around)] };
      }
    }
    return undefined;
  }

  /** A refusal comes as a text, or as nothing. */
  private async record<T extends object>(path: string, query: Values): Promise<T> {
    const reply = await this.ask<T>(path, query);
    if (!reply || typeof reply !== 'object') throw new Error(`No record at ${path}`);
    return reply;
  }

  private async tryTo<T>(work: () => Promise<T>): Promise<T | undefined> {
    try {
      return await work();
    } catch {
      this.hasGap = true;
      return undefined;
    }
  }
}
