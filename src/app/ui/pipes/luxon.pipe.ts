import { inject, Pipe, type PipeTransform } from '@angular/core';
import { ClockService } from '../../core/clock.service';
import { DateTimeService } from '../../core/date-time.service';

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

/**
 * Formats dates in the device's time zone. Values are epoch ms, or the server's date text in the
 * "...Date" modes. Times such as "2 minutes ago" are brought up to date each minute.
 */
@Pipe({ name: 'luxon', pure: false })
export class LuxonPipe implements PipeTransform {
  private readonly dates = inject(DateTimeService);
  private readonly now = inject(ClockService).now;
  /** The last result, which is kept until the arguments or the minute change. */
  private last: { from: unknown[]; shown: string | boolean | number } | undefined;

  transform(value: Value, mode: 'threadDateOver30Days'): boolean;
  transform(value: Value, mode: 'diffDays'): number;
  transform(value: Value, mode?: Mode, option?: unknown): string;
  transform(value: Value, mode?: string, option?: unknown): string | boolean | number {
    const from = [value, mode, option, this.now()];
    if (!this.last || from.some((one, index) => one !== this.last?.from[index]))
      this.last = { from, shown: this.format(value, mode, option) };
    return this.last.shown;
  }

  private format(value: Value, mode?: string, option?: unknown): string | boolean | number {
    const { dates } = this;
    if (mode === 'threadDateOver30Days') {
      const age = !!value && dates.threadDate(value, 30);
      // For dates older than a year, `age` is the date as text.
      return !!age && age !== 'now';
    }
    if (value == null || value === '') return '';
    const ms = Number(value);
    switch (mode) {
      case 'toRelative':
        return dates.toRelative(ms);
      case 'threadDate':
        return dates.threadDate(value);
      case 'toRelativeFromDate':
        return dates.toRelativeFromDate(value);
      case 'toFormat':
        return dates.toFormat(ms, String(option));
      case 'weekDayShort':
        return dates.getWeekDayShort(ms);
      case 'monthShort':
        return dates.getMonthShort(ms);
      case 'birthday':
        return dates.dobToBirthday(String(value));
      case 'diffDays':
        return dates.diffDays(ms);
      case 'toISO':
        return dates.toISO(ms);
      default:
        return dates.toLocaleString(ms, option as Intl.DateTimeFormatOptions);
    }
  }
}
