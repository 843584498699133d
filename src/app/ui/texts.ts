import { escapeHtml } from '../core/compare';
import { keepApart, keepLoneSigns, truncate, stripTags } from '../core/general-utils.service';

/*
 * The server's texts contain leftovers of an older web site: numbers for sorting, escaped and empty
 * paragraphs, marks for audio descriptions, and question marks in place of apostrophes.
 */

/** The number by which the library sorts its titles, unlike the measure in "100 m starts". */
const ORDERING_NUMBER = /^\d{3} (?!(?:k?m|met(?:re|er)s?|yds?|yards?)\b)/i;
/**
 * Matches mail addresses, but also whole image tags, because a file may be called "pitch@2x.png".
 */
const EMAIL = /<img\s[^<>=]*=[^<>]*>|(?<![\w.-])[\w.-]+@[\w.-]+\.[\w.-]+/gi;
const TAG_START = /<[a-z][^<>]*/gi;
const ATTRIBUTE = /\s[\w-]+\s*=\s*(?:"[^"]*"|'[^']*'|[^\s<>"']+)/g;
const EMPTY_PARAGRAPH = /<p>(?:\s|(?:&nbsp;)+)<\/p>/gi;
/** A blank line that was typed into this app's editor. */
const BLANK_LINE = '<p><br></p>';
/** Addresses in a text: in a link's or picture's attribute, with a scheme, or "host.name/path". */
const ADDRESS =
  /(?:href|src)\s*=\s*(?:"[^"]*"|'[^']*')|(?:https?:\/\/|www\.)[^\s<>"']+|(?<![\w.-])[\w-]+(?:\.[\w-]+)*\.[a-z]{2,}\/[^\s<>"']*/gi;
const KINDS_OF_CONTENT = /Drills|Skills|Technique|Video|Games|Practices/;
const SMALL_WORDS = new Set(
  'and or but nor for yet so a an the at by in of on to up as'.split(' '),
);

export function cleanNumbersFromTitle(text: string | null | undefined): string {
  return (text ?? '').replace(ORDERING_NUMBER, '');
}

/** Cleans a title, and adds "Drills" if it doesn't say what it is about. */
export function categoryTitle(text: string | null | undefined): string {
  const title = cleanNumbersFromTitle(text);
  return !title || KINDS_OF_CONTENT.test(title) ? title : `${title} Drills`;
}

/** Capitalizes the words of a heading. Units such as in "100 m" stay as they are. */
export function capitalizeWords(text: string | null | undefined): string {
  return (text ?? '')
    .split(' ')
    .map((word, index, words) => {
      if (index > 0 && SMALL_WORDS.has(word.toLowerCase())) return word.toLowerCase();
      const isUnit = word.length < 3 && /\d$/.test(words[index - 1] ?? '');
      return isUnit ? word : word.charAt(0).toUpperCase() + word.slice(1);
    })
    .join(' ');
}

/**
 * Tidies markup before it is shown, and hides private mail addresses. The result still has to be
 * sanitised.
 */
export function cleanText(text: string | null | undefined, ownMailDomain: string): string {
  const hide = (text: string, by: string) =>
    text.replace(EMAIL, (found) =>
      found.startsWith('<') || found.toLowerCase().includes(`@${ownMailDomain}`) ? found : by,
    );
  // Attributes with a private mail address are removed, such as those of mail links.
  const bare = keepLines(text ?? '').replace(TAG_START, (tag) =>
    tag.replace(ATTRIBUTE, (own) => (/^\ssrc\b/i.test(own) || hide(own, '') === own ? own : '')),
  );
  const hidden = hide(bare, '<em>...link in profile...</em>');
  const tidy = withoutBlankEnds(hidden.replace(EMPTY_PARAGRAPH, ''))
    .replaceAll('&lt;li&gt;', '<li>')
    .replace(/\\(?:&amp;quot;|&quot;)/g, '"')
    .replace(/&amp;nbsp;/gi, ' ')
    .replace(/&nbsp;/gi, ' ');
  return outsideAddresses(tidy, (text) =>
    cricketWording(text).replace(/(?<=[\p{L}\d])\?s(?![\p{L}\d])/gu, "'s"),
  );
}

function withoutBlankEnds(text: string): string {
  const { length } = BLANK_LINE;
  const isBlank = (start: number) => text.slice(start, start + length).toLowerCase() === BLANK_LINE;
  let [start, end] = [0, text.length];
  while (isBlank(start)) start += length;
  while (end - length >= start && isBlank(end - length)) end -= length;
  return text.slice(start, end);
}

/** Keeps the lines of a text without tags, such as one that was typed into a plain field. */
export function keepLines(text: string): string {
  if (!text.includes('\n')) return text;
  const safe = keepLoneSigns(text);
  return /<[a-z!/]/i.test(safe) ? text : safe.replace(/\r?\n/g, '<br>');
}

/** Returns markup as words for one line; an absent text stays absent. See `stripTags`. */
export function sanitiseText<T extends string | null | undefined>(text: T): T | string {
  return text && cricketWording(stripTags(text).replaceAll('&Amp;', '&'));
}

/** Returns the plain text of markup. Nothing in the markup runs or loads. */
export function htmlToText(markup: string | null | undefined): string {
  const safe = keepApart(keepLoneSigns(markup ?? ''));
  return new DOMParser().parseFromString(safe, 'text/html').body.textContent ?? '';
}

/**
 * Returns a drawing's title. One that was only saved automatically gets the start of its
 * description.
 */
export function sketchTitle(
  title: string | null | undefined,
  description: string | null | undefined,
): string {
  if (!title?.includes('Autosave')) return title ?? '';
  return description && description.length > 10
    ? truncate(htmlToText(stripTags(description)), 20)
    : 'Untitled';
}

/** Returns markup in capitals. Letters such as "&eacute;" are converted first. */
export const inCapitals = (markup = ''): string =>
  markup.replace(/&#?\w+;/g, (letter) => escapeHtml(htmlToText(letter))).toUpperCase();

function cricketWording(text: string): string {
  return text
    .replaceAll('batsman', 'batter')
    .replaceAll('Batsman', 'Batter')
    .replaceAll('Batsmen', 'Batters')
    .replaceAll('batsmen', 'batters');
}

function outsideAddresses(text: string, change: (text: string) => string): string {
  let end = 0;
  let result = '';
  for (const { index, 0: address } of text.matchAll(ADDRESS)) {
    result += change(text.slice(end, index)) + address;
    end = index + address.length;
  }
  return result + change(text.slice(end));
}
