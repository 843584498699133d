import { isInUse } from '../core/focus/in-use';
import { wordsOf } from '../core/focus/reader';
import { onDialogs } from '../core/toolkit/layers';

/** Two touches this close together, in ms and px, are one press of a hard hand. */
const SAME_PRESS = 400;
const SAME_PLACE = 30;

/** What does something when it is pressed. */
const PRESSABLE = 'button, a, ion-item, ion-button, [role=button], [role=menuitem], [role=link]';

/** What people press several times on purpose says so with this attribute, on itself or around it. */
const REPEATABLE =
  'input, textarea, select, label, video, canvas, ion-datetime, [contenteditable], [data-repeat]';

interface Press {
  time: number;
  x: number;
  y: number;
}

/**
 * One press, one deed: the second click of a double click, and whatever is pressed in a dialog that is
 * closing, reaches nothing. Otherwise it hits the same button again, or what has come in its place. Nor
 * does a press on a button that works and only keeps the focus. What moves away under the finger, or is
 * covered then, still gets the press that has begun on it.
 */
export function oneDeedPerPress(page: Document = document): void {
  let last: Press = { time: -SAME_PRESS, x: 0, y: 0 };
  let begun: { on: HTMLElement; words: string; place: DOMRect } | undefined;
  const closing = new WeakSet<EventTarget>();
  onDialogs('WillDismiss', (dialog) => closing.add(dialog), page);
  // The same one may be shown again.
  onDialogs('WillPresent', (dialog) => closing.delete(dialog), page);

  page.addEventListener(
    'pointerdown',
    ({ target }) => {
      const on = (target as Element).closest<HTMLElement>(PRESSABLE) ?? undefined;
      begun = on && { on, words: wordsOf(on), place: on.getBoundingClientRect() };
    },
    { capture: true },
  );
  page.addEventListener(
    'click',
    (event) => {
      const press = { time: event.timeStamp, x: event.clientX, y: event.clientY };
      const isSecond = event.detail > 1 || (isTouch(event) && isSamePress(last, press));
      last = press;
      const isLate = event.composedPath().some((element) => closing.has(element));
      const isOnce = isSecond && isOn(event, PRESSABLE) && !isOn(event, REPEATABLE);
      const isMissed =
        !!begun &&
        !isSecond &&
        event.detail > 0 &&
        !event.composedPath().includes(begun.on) &&
        isWithin(begun.place, event) &&
        // A long list shows its next row in the same element.
        wordsOf(begun.on) === begun.words &&
        isInUse(begun.on);
      if (!isMissed && !isLate && !isOnce && !isOn(event, '[aria-disabled="true"]')) return;
      event.preventDefault();
      event.stopImmediatePropagation();
      if (isMissed) begun?.on.click();
    },
    { capture: true },
  );
}

/** Phones count no clicks; keys and scripts press nowhere. */
function isTouch(event: MouseEvent): boolean {
  const { pointerType } = event as PointerEvent;
  return event.isTrusted && pointerType !== 'mouse' && !!(event.clientX || event.clientY);
}

function isSamePress(one: Press, other: Press): boolean {
  const distance = Math.hypot(one.x - other.x, one.y - other.y);
  return other.time - one.time < SAME_PRESS && distance < SAME_PLACE;
}

const isWithin = ({ left, right, top, bottom }: DOMRect, { clientX, clientY }: MouseEvent) =>
  clientX >= left && clientX <= right && clientY >= top && clientY <= bottom;

function isOn(event: Event, kind: string): boolean {
  return event.composedPath().some((one) => one instanceof Element && one.matches(kind));
}
