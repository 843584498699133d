/** Returns the video's id in a short link to the video site, such as "https://youtu.be/ID?si=1". */
export const videoInLink = (address: string): string | undefined =>
  /\/youtu\.be\/([\w-]+)/.exec(address)?.[1];
