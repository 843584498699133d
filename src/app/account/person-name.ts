/** The first name ends at the first blank; a single word is a last name. */
export function splitName(fullName: string): { firstName: string; lastName: string } {
  const blank = Math.max(0, fullName.indexOf(' '));
  return { firstName: fullName.slice(0, blank), lastName: fullName.slice(blank) };
}
