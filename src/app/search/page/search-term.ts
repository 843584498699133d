/** A term as this section writes it into its address: blanks become hyphens. */
export const termForAddress = (term: string): string => term.trim().replaceAll(' ', '-');
