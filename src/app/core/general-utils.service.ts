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
      .replaceAll('&#039;', '');
  }

  removeHTMLTags(text: string): string {
    return text
      .replaceAll('&lt;', '<')
      .replaceAll('&gt;', '>')
      .replace(/<\/?[^>]+(>|$)/g, '');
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

/** Returns the description of a drill, or of an item that a user made, as plain text. */
export function tidyDescription(record: DescribedRecord): string {
  const drill = record.practiceVariant ?? (record.practice && record);
  const text = drill
    ? drill.practice?.practiceDetail?.description || drill.practiceVariantDetail?.coachingPoints
    : record.description || record.pracDescription;
  return (text ?? '')
    .replace(/<[^>]+>/g, ' ')
    .replace(/&nbsp;|\s/g, ' ')
    .replaceAll('AUDIO DESCRIPTION ON', '')
    .replaceAll('*', '');
}
