import { inject, Pipe, type PipeTransform } from '@angular/core';
import { DateUtilsService } from '../../core/date-utils.service';
import { relativeTime, threadDate, writtenDate } from '../../core/written-dates';

type Mode =
  | 'toRelative'
  | 'threadDate'
  | 'toRelativeFromDate'
  | 'toLocaleString'
  | 'toFormat'
  | 'weekDayShort'
  | 'monthShort'
  | 'birthday'
  | 'toISO';

type Value = number | string | null | undefined;

const DAY = 86_400_000;

/** Dates in the device's zone: epoch ms, or the server's date text in the "...Date" modes. */
@Pipe({ name: 'luxon' })
export class LuxonPipe implements PipeTransform {
  private readonly serverDates = inject(DateUtilsService);

  transform(value: Value, mode: 'threadDateOver30Days'): boolean;
  transform(value: Value, mode: 'diffDays'): number;
  transform(value: Value, mode?: Mode, option?: unknown): string;
  transform(value: Value, mode?: string, option?: unknown): string | boolean | number {
    if (mode === 'threadDateOver30Days')
      return !!value && threadDate(this.read(value), 30) === true;
    if (value == null || value === '') return '';
    const ms = Number(value);
    switch (mode) {
      case 'toRelative':
        return relativeTime(ms);
      case 'threadDate':
        return threadDate(this.read(value));
      case 'toRelativeFromDate':
        return relativeTime(this.read(value));
      case 'toFormat':
        return writtenDate(ms, String(option));
      case 'weekDayShort':
        return writtenDate(ms, 'EEE');
      case 'monthShort':
        return writtenDate(ms, 'MMM');
      case 'birthday':
        return birthday(String(value));
      case 'diffDays':
        return (performance.timeOrigin - ms) / DAY;
      case 'toISO':
        return writtenDate(ms, "yyyy-MM-dd'T'HH:mm:ss.SSSZZ");
      default:
        return new Intl.DateTimeFormat(undefined, option as Intl.DateTimeFormatOptions).format(ms);
    }
  }

  private read(value: Value): number {
    return this.serverDates.convertStringDate(value);
  }
}

/** The day of a date such as "05/03/2010". */
function birthday(text: string): string {
  const [day, month, year] = text.split('/').map(Number);
  const date = new Date(year, month - 1, day);
  return date.getDate() === day ? writtenDate(date.getTime(), 'MMMM, d') : text;
}
