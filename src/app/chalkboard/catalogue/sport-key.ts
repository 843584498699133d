/** The sport's name as the chalkboard's own tables spell it. */
export function sportKey(sportName: string): string {
  return sportName === 'Soccer' ? 'Football' : sportName.replaceAll('-', ' ');
}
