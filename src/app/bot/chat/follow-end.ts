import { animateScroll } from '../../ui/animate-scroll';

const SCROLL_MS = 300;
/** Distance from the end that still counts as the end, in px. */
const NEAR_END = 60;
const USER_EVENTS = ['wheel', 'touchstart', 'pointerdown', 'keydown'] as const;

/**
 * Keeps the end of a growing list in view, unless the user has scrolled up. Returns `end`, which
 * stops this, and `toEnd`, which always scrolls to the end.
 */
export function followEnd(list: HTMLElement, content: HTMLElement) {
  let isFollowing = true;
  let isAnimating = false;
  let halt = () => {};

  const distance = () => list.scrollHeight - list.clientHeight - list.scrollTop;
  const stop = () => {
    halt();
    isAnimating = false;
  };
  const follow = () => {
    if (!isFollowing || distance() < 1) return;
    stop();
    const end = list.scrollHeight - list.clientHeight;
    // Don't scroll through a whole history.
    if (distance() > 2 * list.clientHeight) {
      list.scrollTop = end;
      return;
    }
    isAnimating = true;
    halt = animateScroll(list, 'scrollTop', end, SCROLL_MS, () => (isAnimating = false));
  };
  let lastTop = 0;
  const onScroll = () => {
    const isUpwards = list.scrollTop < lastTop;
    lastTop = list.scrollTop;
    if (distance() < NEAR_END) isFollowing = true;
    else if (isUpwards && !isAnimating) isFollowing = false;
  };

  const sizes = new ResizeObserver(follow);
  sizes.observe(content);
  sizes.observe(list);
  for (const eventType of USER_EVENTS) list.addEventListener(eventType, stop, { passive: true });
  list.addEventListener('scroll', onScroll, { passive: true });
  return {
    end: () => {
      stop();
      sizes.disconnect();
    },
    toEnd: () => {
      isFollowing = true;
      follow();
    },
  };
}
