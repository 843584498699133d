import { inject, Service } from '@angular/core';
import { SETTINGS } from './settings';

const SERVER_DATE = /^(\d\d)\/(\d\d)\/(\d{4}) (\d\d):(\d\d):(\d\d)\.(\d{3})$/;

@Service()
export class DateUtilsService {
  private readonly timeZone = inject(SETTINGS).serverTimeZone;
  /** Formats the UTC offset of the servers' time zone. */
  private readonly offsets =
    this.timeZone &&
    new Intl.DateTimeFormat('en', { timeZone: this.timeZone, timeZoneName: 'longOffset' });

  /**
   * Converts a server's date to epoch ms: a number, or "dd/MM/yyyy HH:mm:ss.SSS" in the servers'
   * time zone.
   */
  convertStringDate(value: unknown): number {
    if (!value) return -1;
    if (typeof value === 'number') return value;
    if (typeof value !== 'string') return -1;
    const parts = SERVER_DATE.exec(value)?.slice(1).map(Number);
    if (!parts) return NaN;
    const [day, month, year, ...clock] = parts;
    const date = new Date(year, month - 1, day, ...clock);
    if (date.getDate() !== day || date.getMonth() !== month - 1) return NaN;
    if (!this.offsets) return date.getTime();
    const there = Date.UTC(year, month - 1, day, ...clock);
    // Apply the offset twice, because the clocks there may change in between.
    return there - this.ahead(there - this.ahead(there));
  }

  /** Offset of the servers' time zone from UTC; ms. */
  private ahead(ms: number): number {
    const [, sign, hours, minutes] =
      /GMT([+-])(\d\d):(\d\d)/.exec((this.offsets as Intl.DateTimeFormat).format(ms)) ?? [];
    const minutesAhead = hours ? Number(hours) * 60 + Number(minutes) : 0;
    return (sign === '-' ? -1 : 1) * minutesAhead * 60_000;
  }
}
