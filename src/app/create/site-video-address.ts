/**
 * Checks whether a text is a complete web address, and finds the video's id in a YouTube address.
 */
const LETTER = 'a-z\\u00a1-\\uffff';
const LABEL = `[${LETTER}0-9]+(?:-[${LETTER}0-9]+)*`;
const NAME = `(?:${LABEL}\\.)+[${LETTER}]{2,}`;
const BYTE = '(?:1?\\d{1,2}|2[0-4]\\d|25[0-5])';
/**
 * The first number of an IP address may be 1 to 223, the others 0 to 255.
 */
const NUMBERS = `(?:[1-9]\\d?|1\\d\\d|2[01]\\d|22[0-3])(?:\\.${BYTE}){3}`;
const WEB_ADDRESS = new RegExp(
  `^(?:https?|ftp)://(?:[^\\s/@]+@)?(?:${NUMBERS}|${NAME}|localhost)(?::\\d{2,5})?(?:[/?#]\\S*)?$`,
);

export const isWebAddress = (text: string): boolean => WEB_ADDRESS.test(text);

/** Returns the id of a YouTube video from its address. */
export function videoIn(address: string): string | undefined {
  // Takes the eleven characters after "v=", "youtu.be/", "/shorts/" or "/live/".
  return /(?:[?&]v=|\/\/youtu\.be\/|\/(?:shorts|live)\/)([\w-]{11})/.exec(address)?.[1];
}
