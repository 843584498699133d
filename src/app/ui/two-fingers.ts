/** Returns the middle of two fingers and their distance in px; for one finger, its own place and 0. */
export function measureFingers([one, other = one]: Iterable<{ clientX: number; clientY: number }>) {
  return {
    x: (one.clientX + other.clientX) / 2,
    y: (one.clientY + other.clientY) / 2,
    distance: Math.hypot(one.clientX - other.clientX, one.clientY - other.clientY),
  };
}
