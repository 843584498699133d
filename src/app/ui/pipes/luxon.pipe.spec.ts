import { TestBed } from '@angular/core/testing';
import { DateTime } from 'luxon';
import { expect, it } from 'vitest';
import { LuxonPipe } from './luxon.pipe';

const ago = (time: object) => DateTime.local().minus(time);
const serverText = (time: object) => ago(time).toFormat('dd/MM/yyyy HH:mm:ss.SSS');
const spring = new Date(2021, 2, 5, 15, 7).getTime();

it.each<
  [value: number | string | undefined, mode: string | undefined, option: unknown, shown: unknown]
>([
  [ago({ days: 3 }).toMillis(), 'toRelative', undefined, '3 days ago'],
  [serverText({ seconds: 2 }), 'threadDate', undefined, 'now'],
  ['05/03/2021 15:07:00.000', 'threadDate', undefined, "Mar 5 '21 at 3:07"],
  [serverText({ days: 31 }), 'threadDateOver30Days', undefined, true],
  [serverText({ days: 29 }), 'threadDateOver30Days', undefined, false],
  [serverText({ hours: 2 }), 'toRelativeFromDate', undefined, '2 hours ago'],
  [spring, 'toFormat', 'yyyy-MM-dd', '2021-03-05'],
  [spring, 'weekDayShort', undefined, 'Fri'],
  [spring, 'monthShort', undefined, 'Mar'],
  ['05/03/2010', 'birthday', undefined, 'March, 5'],
  ['unknown', 'birthday', undefined, 'unknown'],
  [spring, undefined, { year: 'numeric' }, '2021'],
  [undefined, 'toRelativeFromDate', undefined, ''],
  [undefined, 'threadDateOver30Days', undefined, false],
])('writes %s by %s as it is read', (value, mode, option, shown) => {
  TestBed.configureTestingModule({ providers: [LuxonPipe] });
  const pipe = TestBed.inject(LuxonPipe);
  expect(pipe.transform(value, mode as 'toRelative', option)).toBe(shown);
});
