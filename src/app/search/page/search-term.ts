/** Converts a term for the address by replacing spaces with hyphens. */
export const termForAddress = (term: string): string => term.trim().replaceAll(' ', '-');
