/**
 * Returns the year before today, in the server's date format: "5/3/2024". "Today" is the server's
 * day, so that all devices show the same figures; the device's own if the time zone is empty.
 */
export function reviewPeriod(now: Date, timeZone: string): { startDate: string; endDate: string } {
  const today = new Intl.DateTimeFormat('en-GB', { timeZone: timeZone || undefined }).format(now);
  const [day, month, year] = today.split('/').map(Number);
  const text = (date: Date) => [date.getDate(), date.getMonth() + 1, date.getFullYear()].join('/');
  return {
    startDate: text(new Date(year - 1, month - 1, day)),
    endDate: text(new Date(year, month - 1, day)),
  };
}
