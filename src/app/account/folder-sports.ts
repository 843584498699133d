import { tryReadLenient } from '../core/lenient-reader';
import { readJson } from '../core/read-json';

/**
 * Returns the data in a reply, which can be wrapped in markup and contain broken JSON; an empty
 * list if it can't be read.
 */
export function stripUnwantedHtml(text: string): unknown {
  const plain = readJson(text);
  if (plain !== undefined) return plain;
  const mended = mendShortStories(textOf(text));
  return readJson(mended) ?? tryReadLenient(mended) ?? [];
}

/** Whether a reply contains a list, even an empty one. */
export function holdsList(text: string): boolean {
  const list = readJson(text) ?? stripUnwantedHtml(text);
  return Array.isArray(list) && (list.length > 0 || text.trim() === '[]');
}

/** Returns the text of a page without running or loading anything in it. */
function textOf(markup: string): string {
  const page = new DOMParser().parseFromString(markup, 'text/html');
  page.querySelectorAll('content').forEach((element) => element.remove());
  return (page.documentElement.textContent ?? '')
    .replaceAll('\n\n', '')
    .replace(/\n\s\n/g, '')
    .replaceAll('\r\r', '');
}

/** Removes stray quotes, a tag around the text and line breaks from coaches' introductions. */
function mendShortStories(text: string): string {
  return text
    .replace(/"shortStory"\s*:\s*"([^"]*)"([^"]*)"([^"]*)"\s*,/g, '"shortStory": "$1$2$3",')
    .replace(/("shortStory"\s*:\s*")<[^<>]+>([^<>"]*)<\/[^<>]+>("\s*,)/g, '$1$2$3')
    .replace(
      /("shortStory"\s*:\s*")([^"]*)/g,
      (_, start, story) => start + story.replace(/[\r\n]+/g, ' '),
    );
}
