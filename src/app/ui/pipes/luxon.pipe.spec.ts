/*
 * Checks the text or flag that the date pipe gives in its modes, and that a shown age is renewed
 * after a pause. The table calls the pipe directly, while the last test renders it in a small
 * component with a clock that it moves by hand.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { afterEach, expect, it, vi } from 'vitest';
import { writtenDate } from '../../core/written-dates';
import { LuxonPipe } from './luxon.pipe';

const HOUR = 3_600_000;
const ago = (hours: number) => Date.now() - hours * HOUR;
const serverText = (hours: number) => writtenDate(ago(hours), 'dd/MM/yyyy HH:mm:ss.SSS');
const spring = new Date(2021, 2, 5, 15, 7).getTime();

// Server texts put the day first, so "05/03/2021" is March 5, and "05/13/2010" has no valid month
// and comes back unchanged. The ages of 29 and 31 days lie on both sides of the limit of 30.
it.each<
  [value: number | string | undefined, mode: string | undefined, option: unknown, shown: unknown]
>([
  [ago(73), 'toRelative', undefined, '3 days ago'],
  [serverText(2 / 3600), 'threadDate', undefined, 'now'],
  ['05/03/2021 15:07:00.000', 'threadDate', undefined, "Mar 5 '21 at 3:07"],
  [serverText(31 * 24), 'threadDateOver30Days', undefined, true],
  [serverText(29 * 24), 'threadDateOver30Days', undefined, false],
  [serverText(0), 'threadDateOver30Days', undefined, false],
  ['05/03/2021 15:07:00.000', 'threadDateOver30Days', undefined, true],
  [serverText(2), 'toRelativeFromDate', undefined, '2 hours ago'],
  [spring, 'toFormat', 'yyyy-MM-dd', '2021-03-05'],
  [spring, 'weekDayShort', undefined, 'Fri'],
  [spring, 'monthShort', undefined, 'Mar'],
  ['05/03/2010', 'birthday', undefined, 'March, 5'],
  ['unknown', 'birthday', undefined, 'unknown'],
  [spring, undefined, { year: 'numeric' }, '2021'],
  [0, 'toFormat', 'yyyy', ''],
  [0.5, 'weekDayShort', undefined, ''],
  [-5, 'monthShort', undefined, ''],
  ['05/13/2010', 'birthday', undefined, '05/13/2010'],
  [undefined, 'toRelativeFromDate', undefined, ''],
  [undefined, 'threadDateOver30Days', undefined, false],
])('shows %s in the mode %s', (value, mode, option, shown) => {
  // The pipe calls `inject`, so it has to be created by the injector and not with `new`.
  TestBed.configureTestingModule({ providers: [LuxonPipe] });
  const pipe = TestBed.inject(LuxonPipe);
  expect(pipe.transform(value, mode as 'toRelative', option)).toBe(shown);
});

@Component({
  imports: [LuxonPipe],
  template: `{{ time | luxon: 'toRelative' }}`,
})
class AgeComponent {
  protected readonly time = Date.now() - 17_000;
}

afterEach(() => vi.useRealTimers());

it('shows the right age when the user comes back later', async () => {
  // Only `Date` is faked, so the real timers that `whenStable` may wait for still run.
  vi.useFakeTimers({ toFake: ['Date'] });
  const fixture = TestBed.createComponent(AgeComponent);
  await fixture.whenStable();
  expect(fixture.nativeElement.textContent).toBe('17 seconds ago');
  vi.setSystemTime(Date.now() + HOUR);
  // The pipe's arguments stay the same, so its kept text is replaced only if this event makes the
  // clock's value change.
  document.dispatchEvent(new Event('visibilitychange'));
  await fixture.whenStable();
  expect(fixture.nativeElement.textContent).toBe('1 hour ago');
});
