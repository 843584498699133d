import { htmlToText } from './texts';

/**
 * Whether only a picture was pasted. Copied cells also come with one, but they have a text, too.
 * Pictures from web pages come with markup that has no words.
 */
export const isPictureAlone = (pasted: DataTransfer | null): boolean =>
  !!pasted?.files.length &&
  !pasted.getData('text/plain').trim() &&
  !htmlToText(pasted.getData('text/html')).trim();
