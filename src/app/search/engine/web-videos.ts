/*
 * Turns the entries of a YouTube search into the app's web video items. Entries pass a filter on
 * video id and sport word, are cut to a maximum, and only then are mapped to items, so their order
 * stays as received.
 */
import type { Sport } from '../../core/sports/sport-definition';
import type { WebVideoItem } from '../search-results';

/** A video from YouTube's search. */
export interface VideoEntry {
  id?: { videoId?: string };
  snippet?: {
    title?: string;
    description?: string;
    thumbnails?: { default?: { url?: string } };
  };
}

const MOST = 13;

/** Returns the sport's name for a search on YouTube. */
export const videoSportWord = ({ sportName = '' }: Sport): string =>
  sportName === 'Hockey' ? 'Field Hockey' : sportName;

/** Returns the videos about this sport, up to the maximum. */
export function videosAbout(entries: readonly VideoEntry[], sport: Sport): VideoEntry[] {
  // "Hockey" and "Field Hockey" both become "hockey", so a title that says just "hockey" matches
  // either. A missing name gives an empty word, which every text contains; then only the video id
  // decides.
  const word = (sport.sportName ?? '').toLowerCase().replace('field hockey', 'hockey');
  return entries
    .filter(({ id, snippet }) => !!id?.videoId && isAbout(word, snippet))
    .slice(0, MOST);
}

export function webVideos(entries: readonly VideoEntry[], sport: Sport): WebVideoItem[] {
  return videosAbout(entries, sport).map(({ id, snippet }) => webVideo(id?.videoId ?? '', snippet));
}

function isAbout(word: string, snippet: VideoEntry['snippet']): boolean {
  const title = (snippet?.title ?? '').toLowerCase();
  const description = (snippet?.description ?? '').toLowerCase();
  const isOnIce = (text: string) => word === 'hockey' && text.includes('ice');
  return (
    (title.includes(word) && !isOnIce(title)) ||
    (description.includes(word) && !isOnIce(description) && !isOnIce(title))
  );
}

/**
 * Lower-cases all but the title's first letter: "PASSING Drill" becomes "Passing drill". Each link
 * in the description, up to the next space, becomes "...".
 */
function webVideo(id: string, snippet: VideoEntry['snippet']): WebVideoItem {
  const { title = '', description = '', thumbnails } = snippet ?? {};
  return {
    type: 'web video',
    pageHref: `https://www.youtube.com/watch?v=${encodeURIComponent(id)}`,
    kvVidId: id,
    title: title.slice(0, 1).toUpperCase() + title.slice(1).toLowerCase(),
    description: description.replace(/https?:\/\/\S*/g, '...'),
    thumb: thumbnails?.default?.url ?? '',
  };
}
