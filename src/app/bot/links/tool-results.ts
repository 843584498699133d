import { newUuid } from '../../core/uuid';
import type { SearchResultItem, SearchResults } from '../../search/search-results';
import type { BotToolCall, BotToolOutput } from '../bot-message';
import type { BotAttachment, BotVideo } from './bot-attachment';

/** The results of a search for videos only, or its error. */
export interface VideoResults {
  youtubeResults: { results: BotVideo[]; errorResult?: undefined } | { errorResult: unknown };
}

/** A search result as the assistant gets it. */
interface OutputItem {
  title: string;
  description: string;
  url: string;
  type: string;
}

export const FAILED_SEARCH = 'Error occurred while searching, no results found';

type Group = SearchResultItem[] | VideoResults['youtubeResults'];
type Item = SearchResultItem & { url?: string };

const LEFT_OUT = new Set(['googleResults', 'categoryResults']);

/** Returns the groups that the assistant gets, in order. */
function groupsOf(results: object | undefined): [keyof SearchResults, Group][] {
  const groups = Object.entries(results ?? {}) as [keyof SearchResults, Group][];
  return groups.filter(
    ([name, group]) => !LEFT_OUT.has(name) && !!group && typeof group === 'object',
  );
}

const wholeAddress = (pageHref: string, site: string): string =>
  pageHref.includes('http') ? pageHref : `${site}/${pageHref.replace(/^\//, '')}`;

/**
 * Returns the results of a search as the assistant gets them. `site` is the main site's address.
 */
export function outputOf(results: object | undefined, site: string): OutputItem[] | string {
  const groups = groupsOf(results);
  const items = groups.flatMap(([, group]) => {
    const list = Array.isArray(group) ? group : 'results' in group ? group.results : undefined;
    return ((list ?? []) as Item[]).map(({ description, pageHref, title, type, url }) => ({
      title,
      description,
      url: pageHref ? wholeAddress(pageHref, site) : (url ?? ''),
      type,
    }));
  });
  const hasFailed = groups.some(([, group]) => !Array.isArray(group) && 'errorResult' in group);
  return !items.length && hasFailed ? FAILED_SEARCH : items;
}

/** Returns the results of all calls as the assistant gets them. */
export const toolOutputs = (calls: readonly BotToolCall[], site: string): BotToolOutput[] =>
  calls.map(({ id, results }) => ({
    tool_call_id: id,
    output: JSON.stringify(outputOf(results, site)),
  }));

/** Returns cards for the results of all calls. Their links need no check. */
export function toolAttachments(calls: readonly BotToolCall[], site: string): BotAttachment[] {
  return calls.flatMap(({ results }) =>
    groupsOf(results).flatMap(([name, group]) => {
      if (!Array.isArray(group)) return 'results' in group ? group.results.map(videoCard) : [];
      return group.flatMap((item) => cardOf(name, item, site) ?? []);
    }),
  );
}

const videoCard = (video: BotVideo): BotAttachment => ({
  url: video.url ?? video.pageHref,
  type: 'youtube',
  valid: true,
  uuid: newUuid(),
  data: { stringId: video.kvVidId, content: video },
});

/** Drawings have no card. */
function cardOf(group: string, item: SearchResultItem, site: string): BotAttachment | undefined {
  const record = item.data as Record<string, unknown> | undefined;
  const [type, id] = CARDS[group] ?? [];
  if (!record || !type || !id) return undefined;
  const content = type === 'answer' ? item : record;
  return {
    url: wholeAddress(item.pageHref, site),
    type,
    valid: true,
    uuid: newUuid(),
    data: { stringId: `${record[id]}`, content },
  } as BotAttachment;
}

/** The kind of card for each group, and the field with the item's id. */
const CARDS: Record<string, [BotAttachment['type'], string]> = {
  drillResults: ['drill', 'oldPracticeCode'],
  answerResults: ['answer', 'threadId'],
  sessionResults: ['sessionPlan', 'sessionEntityId'],
  myPlanResults: ['sessionPlan', 'sessionEntityId'],
};
