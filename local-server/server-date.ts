/** Formats a time as the main server does: "31/12/2026 18:05:00.000". */
export function serverDate(time: number): string {
  const date = new Date(time);
  const two = (value: number) => String(value).padStart(2, '0');
  const day = [two(date.getDate()), two(date.getMonth() + 1), date.getFullYear()].join('/');
  const clock = [date.getHours(), date.getMinutes(), date.getSeconds()].map(two).join(':');
  return `${day} ${clock}.${String(date.getMilliseconds()).padStart(3, '0')}`;
}

/** Returns the epoch ms of such a date, or NaN if the text isn't one. */
export function readServerDate(text: string): number {
  const parts = /^(\d+)\/(\d+)\/(\d+) (\d+):(\d+):(\d+)\.(\d+)$/.exec(text);
  const [day, month, year, ...clock] = (parts ?? []).slice(1).map(Number);
  return parts ? new Date(year, month - 1, day, ...clock).getTime() : NaN;
}
