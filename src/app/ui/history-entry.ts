/**
 * Safari's Back button skips an entry if the last press was longer ago than this when it was added;
 * ms.
 */
const LATELY = 9000;

let lastPress = -LATELY;
const waiting = new Set<() => void>();

for (const press of ['click', 'keydown']) {
  const notePress = () => {
    lastPress = performance.now();
    // By then, the press may have closed what an entry is for.
    if (waiting.size) setTimeout(handlePress);
  };
  addEventListener(press, notePress, { capture: true, passive: true });
}

function handlePress(): void {
  const all = [...waiting];
  waiting.clear();
  for (const again of all) again();
}

const isPressed = (): boolean => performance.now() - lastPress < LATELY;

/**
 * Adds a history entry for something that has opened. If the user has pressed nothing lately, the
 * browser's Back button skips the entry together with the page below it. So `again` is called at the
 * next press, and can add a second entry, which Back doesn't skip.
 */
export function pushEntry(state: object, again: () => void): void {
  const byPress = isPressed();
  history.pushState({ ...history.state, ...state, byPress }, '');
  if (!byPress) waiting.add(again);
}

/** Whether Back would skip the current entry, but not another one that is added now. */
export const isSkipped = (): boolean => history.state?.byPress === false && isPressed();
