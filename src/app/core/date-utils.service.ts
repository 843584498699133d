import { Service } from '@angular/core';

const SERVER_DATE = /^(\d\d)\/(\d\d)\/(\d{4}) (\d\d):(\d\d):(\d\d)\.(\d{3})$/;

@Service()
export class DateUtilsService {
  /** Epoch ms of a server date: a number, or "dd/MM/yyyy HH:mm:ss.SSS" in the device's zone. */
  convertStringDate(value: unknown): number {
    if (!value) return -1;
    if (typeof value === 'number') return value;
    if (typeof value !== 'string') return -1;
    const parts = SERVER_DATE.exec(value)?.slice(1).map(Number);
    if (!parts) return NaN;
    const [day, month, year, hour, minute, second, millisecond] = parts;
    const date = new Date(year, month - 1, day, hour, minute, second, millisecond);
    return date.getDate() === day && date.getMonth() === month - 1 ? date.getTime() : NaN;
  }
}
