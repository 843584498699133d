/** A page of the web site that names one item. */
export type LinkedPage =
  | { type: 'plan'; id: number }
  /** The old code of a drill. */
  | { type: 'drill'; code: string }
  /** The question's page name, from "/answers" on. */
  | { type: 'question'; page: string };

/**
 * Matches an address in a text, without the punctuation after it. A closing bracket belongs to it
 * only if it was opened inside.
 */
export const ADDRESS =
  /(?:(?:https?|ftp|file):\/\/|www\.|ftp\.)(?:\([\w+&@#/%=~|$?!:,.-]*\)|[\w+&@#/%=~|$?!:,.-])*(?:\([\w+&@#/%=~|$?!:,.-]*\)|[\w+&@#/%=~|$])/gi;

/** Addresses of questions, on the web site and in the app. */
const QUESTION = /^.*\/(?:answers|helpCenter)(\/[^?#]+)/;

/**
 * Returns what an address names; nothing for other pages. `site` is the web site's domain without
 * "www.".
 */
export function parseSiteUrl(address: string, site: string): LinkedPage | undefined {
  const name = nameAtEnd(address);
  if (address.includes('/sessionPlans/')) {
    return Number(name) ? { type: 'plan', id: Number(name) } : undefined;
  }
  if (!address.includes(`${site}/`)) return undefined;
  const [, page] = QUESTION.exec(address) ?? [];
  if (page) return { type: 'question', page: `/answers${page}` };
  return name && IN_CATEGORY.test(address) ? { type: 'drill', code: name } : undefined;
}

/** Drills have addresses such as "https://site/drills/sport/category/name-CODE.jsp". */
const IN_CATEGORY = /^(?:[^/]*\/){4}.*\.\w/;

/**
 * Returns the text between the last "-" and the last ".jsp" of an address; empty for the app's own
 * pages.
 */
function nameAtEnd(address: string): string {
  const end = address.lastIndexOf('.jsp');
  const start = address.lastIndexOf('-', end);
  const name = end < 0 || start < 0 ? '' : address.slice(start + 1, end);
  return name.includes('/') ? '' : name;
}
