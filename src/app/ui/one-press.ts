import { isUsable } from '../core/focus/in-use';
import { labelOf } from '../core/focus/last-used-element';
import { onDialogs } from '../core/ionic/layers';

/** Two touches within this time (ms) and distance (px) count as one. */
const SAME_PRESS = 400;
const SAME_PRESS_PX = 30;

/**
 * Time (ms) in which a press beside a new dialog doesn't close it. On a slow line, users press again
 * while a dialog is loading.
 */
const NEW = 500;

/** Elements that do something when they are pressed. */
const PRESSABLE = 'button, a, ion-item, ion-button, [role=button], [role=menuitem], [role=link]';

/**
 * Elements that users press repeatedly on purpose. Others are marked by `data-repeat`, on
 * themselves or around them.
 */
const REPEATABLE =
  'input, textarea, select, label, video, canvas, ion-datetime, [contenteditable], [data-repeat]';

/** A button with `data-explains` says why it can't be used. */
const DISABLED = '[aria-disabled="true"]:not([data-explains])';

/**
 * Elements that ignore the second click of a double click. One of them is the area beside a dialog
 * or the round menu: a click there closes it, so a double click would open it and close it again.
 */
const ONCE = `${PRESSABLE}, ion-backdrop, [data-beside]`;

interface Press {
  time: number;
  x: number;
  y: number;
}

/**
 * Makes each press count once. Ignores the second click of a double click, and clicks in a dialog
 * that is closing: they would hit the same button again, or whatever has replaced it. Also ignores
 * clicks on buttons that are only marked as disabled. An element that moves away or is covered
 * during a press still gets the click.
 */
export function countEachPressOnce(page: Document = document): void {
  let last: Press = { time: -SAME_PRESS, x: 0, y: 0 };
  let begun: { on: HTMLElement; text: string; box: DOMRect } | undefined;
  // Noted at the press, because not every browser says at the click whether it came from a mouse.
  let isMouse = false;
  const closing = new WeakSet<EventTarget>();
  onDialogs('WillDismiss', (dialog) => closing.add(dialog), page);
  // The same dialog may open again.
  onDialogs('WillPresent', (dialog) => closing.delete(dialog), page);
  let lastOpened = -NEW;
  onDialogs('WillPresent', () => (lastOpened = performance.now()), page);

  page.addEventListener(
    'pointerdown',
    ({ target, pointerType }) => {
      isMouse = pointerType === 'mouse';
      const on = (target as Element).closest<HTMLElement>(PRESSABLE) ?? undefined;
      begun = on && { on, text: labelOf(on), box: on.getBoundingClientRect() };
    },
    { capture: true },
  );
  page.addEventListener(
    'click',
    (event) => {
      const press = { time: event.timeStamp, x: event.clientX, y: event.clientY };
      const isSecond =
        event.detail > 1 || (!isMouse && hasPosition(event) && isSamePress(last, press));
      last = press;
      const isLate = event.composedPath().some((element) => closing.has(element));
      const isOnce = isSecond && isOn(event, ONCE) && !isOn(event, REPEATABLE);
      const isEarly = press.time - lastOpened < NEW && isOn(event, 'ion-backdrop');
      const isMissed =
        !!begun &&
        !isSecond &&
        event.detail > 0 &&
        !event.composedPath().includes(begun.on) &&
        isWithin(begun.box, event) &&
        // The element may show another row of a long list by now.
        labelOf(begun.on) === begun.text &&
        isUsable(begun.on);
      if (!isMissed && !isLate && !isEarly && !isOnce && !isOn(event, DISABLED)) return;
      event.preventDefault();
      event.stopImmediatePropagation();
      if (isMissed) begun?.on.click();
    },
    { capture: true },
  );
}

/** Clicks by keys and scripts have no position. */
const hasPosition = ({ isTrusted, clientX, clientY }: MouseEvent) =>
  isTrusted && !!(clientX || clientY);

/** Compares touches by time and place, because phones don't count clicks. */
function isSamePress(one: Press, other: Press): boolean {
  const distance = Math.hypot(one.x - other.x, one.y - other.y);
  return other.time - one.time < SAME_PRESS && distance < SAME_PRESS_PX;
}

const isWithin = ({ left, right, top, bottom }: DOMRect, { clientX, clientY }: MouseEvent) =>
  clientX >= left && clientX <= right && clientY >= top && clientY <= bottom;

function isOn(event: Event, kind: string): boolean {
  return event.composedPath().some((one) => one instanceof Element && one.matches(kind));
}
