import { inject, Service } from '@angular/core';
import { inIframe } from './device/platform';
import { lettersOf } from './letters';
import { SETTINGS } from './settings';

/** A drill inside a plan. */
interface PlanDrill {
  practice?: { practiceDetail?: { description?: string } };
  practiceVariantDetail?: { coachingPoints?: string };
}

/** The texts of a drill, in the different forms that lists and pages send. */
interface DescribedRecord extends PlanDrill {
  practiceVariant?: PlanDrill;
  description?: string;
  pracDescription?: string;
}

@Service()
export class GeneralUtilsService {
  /** When the viewer last showed the hint to swipe; epoch ms. */
  lastSwipeGestureReminder = 0;
  readonly awsAccessDomain = inject(SETTINGS).mediaHost;

  getDirectoryFromId(id: number): string | undefined {
    return directoryFromId(id);
  }

  /**
   * Returns the thumbnail of an uploaded file in another size. `address` is the address of one of
   * its files.
   */
  getAwsThumbnailPath(address: string, size: string): string {
    if (address.includes(this.awsAccessDomain) && address.includes(`${size}.`)) return address;
    const folder = address.slice(0, Math.max(0, address.lastIndexOf('/')));
    return `${this.awsAccessDomain}/thumbnail${folder}/${size}.png`;
  }

  tidyDescription(record: DescribedRecord): string {
    return tidyDescription(record);
  }

  truncate(text: string | undefined, limit = 25, atWord = false, suffix = '...'): string {
    return truncate(text, limit, atWord, suffix);
  }

  /**
   * Restores markup that the server escaped once or twice. Sanitise the result before showing it.
   */
  insertXML(text: string | undefined): string {
    return (text ?? '')
      .replaceAll('&amp;lt;', '<')
      .replaceAll('&amp;gt;', '>')
      .replaceAll('&lt;', '<')
      .replaceAll('&gt;', '>')
      .replace(/&(?:amp;)?#0?39;/g, "'");
  }

  removeHTMLTags(text: string): string {
    return stripTags(this.insertXML(text));
  }

  inIframe(): boolean {
    return inIframe();
  }
}

/** The folder of an item's prebuilt files on the main server; items are spread over ten buckets. */
export function directoryFromId(id: number): string | undefined {
  if (id <= 0) return undefined;
  const bucket = id % 10 || 10;
  return `/${(5000 * bucket).toString(16)}/${Math.floor(id / 5000)}/${id}`;
}

/**
 * Shortens a text to `limit` characters: with `atWord` at the last space before that, if there is
 * one, otherwise between two letters.
 */
export function truncate(
  text: string | undefined,
  limit = 25,
  atWord = false,
  suffix = '...',
): string {
  if (!text) return '';
  if (text.length <= limit) return text;
  const space = atWord ? text.slice(0, limit).lastIndexOf(' ') : -1;
  if (space > 0) return text.slice(0, space) + suffix;
  let end = 0;
  for (const { length } of lettersOf(text.slice(0, limit + 2))) {
    if (end + length > limit) break;
    end += length;
  }
  return text.slice(0, end) + suffix;
}

/**
 * Returns the description of a drill, or of an item that a user made, as words for one line. See
 * `stripTags`.
 */
export function tidyDescription(record: DescribedRecord): string {
  const drill = record.practiceVariant ?? (record.practice && record);
  const text = drill
    ? drill.practice?.practiceDetail?.description || drill.practiceVariantDetail?.coachingPoints
    : record.description || record.pracDescription;
  return stripTags(text ?? '');
}

/** Matches tags with nothing but blanks between them. */
const TAGS = /(?:<[^<>]*>\s*)+/g;
/** Tags that begin or end a line. */
const BLOCK_TAG = /<\/?(?:blockquote|br|div|h[1-6r]|li|[ou]l|p|pre|table|t[dhr])\b/i;

/**
 * Puts a space between paragraphs and between list items. Otherwise their words would stick
 * together without the tags.
 */
export const keepApart = (markup: string): string =>
  markup.replace(TAGS, (tags, at: number, all: string) => {
    const isBetween = at > 0 && at + tags.length < all.length;
    const isApart = /\s/.test(all[at - 1]) || />\s/.test(tags);
    return isBetween && !isApart && BLOCK_TAG.test(tags) ? ` ${tags}` : tags;
  });

/**
 * Removes the tags from markup, and the marks of an older web site: escaped tags, asterisks, and a
 * note about audio. The result is for one line of a card or list; letters such as "&amp;" stay as
 * they are.
 */
export function stripTags(markup: string): string {
  const whole = keepLoneSigns(markup.replace(/&lt;(\/?(?:p|ol|li|strong))&gt;/g, '<$1>'));
  return (
    keepApart(whole)
      .replace(/<\/?[^>]+(?:>|$)/g, '')
      .replace(/(?:&nbsp;|\s)+/g, ' ')
      .replaceAll('AUDIO DESCRIPTION ON', '')
      // "3*10" and "3 * 10" are calculations.
      .replace(/(?<!\d ?)\*|\*(?! ?\d)/g, '')
      .trim()
  );
}

/**
 * Matches each "<" with the complete tag that may follow. Comments and the special tags of word
 * processors are left out.
 */
const LESS_THAN =
  /<(?!!--(?:(?!<!--).)*?-->|!\[[^<>]*>|\?xml[^<>]*>)(\/?([a-z][\w:-]*)(?:\s[^<>]*)?\/?>)?/gis;

/** Tags that have attributes without a value in old markup. */
const BARE_ATTRIBUTES = /^(?:table|t[dhr]|hr|[oud]l)$/i;

/** Escapes typed text such as "A<B", "<girls>" or "<A to B>", so that it isn't read as markup. */
export function keepLoneSigns(text: string): string {
  const closed = new Set(text.toLowerCase().match(/<\/[a-z][\w:-]*>/g));
  return text.replace(LESS_THAN, (whole, tag = '', name = '') =>
    name && isMarkup(tag, name, closed) ? whole : `&lt;${tag}`,
  );
}

/** `closed` holds the closing tags of the text, in small letters. */
function isMarkup(tag: string, name: string, closed: ReadonlySet<string>): boolean {
  if (/^\/|=|\/>$/.test(tag)) return true;
  if (/\s[^\s>]/.test(tag)) return BARE_ATTRIBUTES.test(name);
  // "<A>" or "<B>" usually means a player. It is a tag only if the text also has "</A>" or "</B>".
  // "<p>" is always a tag.
  const isLetter = /^[^p]$/i.test(name);
  const isKnown = !isLetter && !(document.createElement(name) instanceof HTMLUnknownElement);
  return isKnown || closed.has(`</${name.toLowerCase()}>`);
}
