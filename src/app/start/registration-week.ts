/**
 * Returns the year and week of a registration for analytics. Weeks begin on Sunday and are counted
 * from 0.
 */
export function registrationWeek(madeDate: string): string | undefined {
  const [year, month, day] = madeDate.split(/[-T ]/).map(Number);
  const made = new Date(year, month - 1, day);
  if (made.getMonth() !== month - 1) return undefined;
  const dayOfYear = Math.round((made.getTime() - new Date(year, 0, 1).getTime()) / 86_400_000) + 1;
  return `${madeDate.split('-')[0]}-${Math.ceil((made.getDay() + dayOfYear) / 7) - 1}`;
}
