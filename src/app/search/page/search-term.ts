/** A term as this section writes it into its address: blanks become hyphens. */
export const termForAddress = (term: string): string => term.trim().replaceAll(' ', '-');

/** The term that an address names. Other screens write it in ways of their own, some encoded twice. */
export function termInAddress(parameter = ''): string {
  const words = parameter.replaceAll('-', ' ');
  try {
    return decodeURIComponent(words);
  } catch {
    // "50% off" is what it says.
    return words;
  }
}
