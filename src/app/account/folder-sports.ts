import { readJson } from '../core/read-json';
import { tryReadLenient } from '../core/lenient-reader';

/** The data in a reply that older pages wrap in markup and mend by hand; an empty list at worst. */
export function stripUnwantedHtml(text: string): unknown {
  const plain = readJson(text);
  if (plain !== undefined) return plain;
  const mended = mendShortStories(textOf(text));
  return readJson(mended) ?? tryReadLenient(mended) ?? [];
}

/** Whether a reply is one with data, also with none at the moment. */
export function holdsList(text: string): boolean {
  const list = readJson(text) ?? stripUnwantedHtml(text);
  return Array.isArray(list) && (list.length > 0 || text.trim() === '[]');
}

/** The text of a page that is never shown: nothing in it runs or loads. */
function textOf(markup: string): string {
  const page = new DOMParser().parseFromString(markup, 'text/html');
  page.querySelectorAll('content').forEach((element) => element.remove());
  return (page.documentElement.textContent ?? '')
    .replaceAll('\n\n', '')
    .replace(/\n\s\n/g, '')
    .replaceAll('\r\r', '');
}

/** Coaches' introductions hold stray quotes, a wrapping tag and line breaks. */
function mendShortStories(text: string): string {
  return text
    .replace(/"shortStory"\s*:\s*"([^"]*)"([^"]*)"([^"]*)"\s*,/g, '"shortStory": "$1$2$3",')
    .replace(/("shortStory"\s*:\s*")<[^<>]+>([^<>"]*)<\/[^<>]+>("\s*,)/g, '$1$2$3')
    .replace(
      /("shortStory"\s*:\s*")([^"]*)/g,
      (_, start, story) => start + story.replace(/[\r\n]+/g, ' '),
    );
}
