/** Returns the sport's name as spelled in the chalkboard's catalogue. */
export function sportKey(sportName: string): string {
  return sportName === 'Soccer' ? 'Football' : sportName.replaceAll('-', ' ');
}
