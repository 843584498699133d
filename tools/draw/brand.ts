import { colour } from '../../local-server/pictures/svg.ts';

/** The letters of the name after the K, each with its x position. They are 40 high. */
const letters = [
  [46, 'M21 0H0V40H21M0 19.5H17'],
  [
    83,
    'M25 5C21 0 16 -.5 12 -.5C5 -.5 1 4 1 9.5C1 23 26 16 26 29.5C26 36 20 40.5 13 40.5C7 40.5 3 38.5 0 34',
  ],
  [122, 'M0 0H30M15 0V40'],
  [168, 'M0 40V0H13C21 0 25 5 25 11.5C25 18 21 23 13 23H0M13 23L26 40'],
  [208, 'M20 -.5A20.5 20.5 0 1 1 19.9 -.5Z'],
  [259, 'M0 0L16 40L32 0'],
  [301, 'M0 40L16 0L32 40M6 27H26'],
] as const;

const lines = 'fill="none" stroke-linecap="round" stroke-linejoin="round"';

/** The K of the logo with a kestrel's wing, 42 wide and 40 high. */
const sign = {
  body: 'M0 0V40M21 33C30 33.5 36 36 40.5 40.5',
  wing: 'M10 17.5C19 15.5 26 9 28.5 -2.5M13 27C27 25.5 37.5 18 42 6',
};

function mark(body: string, wing: string): string {
  return `<path d="${sign.body}" stroke="${body}"/><path d="${sign.wing}" stroke="${wing}"/>`;
}

export function logo(ink: string, wing: string = colour.action): string {
  const rest = letters.map(
    ([x, d]) => `<path transform="translate(${x + 12})" d="${d}" stroke="${ink}"/>`,
  );
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="-4 -7 353 52" width="353" height="52"><title>Kestrova</title><g ${lines} stroke-width="7">${mark(ink, wing)}${rest.join('')}</g></svg>`;
}

/** Draws the app icon: the K on a dark square of 64 units with rounded corners. */
export function appIcon(corner: number, scale = 0.9): string {
  const x = 32 - 21 * scale;
  const y = 32 - 20 * scale;
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 64 64" width="64" height="64"><rect width="64" height="64" rx="${corner}" fill="${colour.bar}"/><g ${lines} stroke-width="7" transform="translate(${x} ${y}) scale(${scale})">${mark('#fff', colour.action)}</g></svg>`;
}

/** Draws the splash screen of the phone apps: the K in the middle of a dark square. */
export function splash(): string {
  return appIcon(0, 0.22);
}

/** Returns the K as an Android vector drawable. Android crops icons to the middle two thirds. */
export function androidSign(): string {
  const line = (path: string, paint: string) => `
        <path
            android:pathData="${path}"
            android:strokeColor="${paint}"
            android:strokeLineCap="round"
            android:strokeLineJoin="round"
            android:strokeWidth="7" />`;
  return `<?xml version="1.0" encoding="utf-8"?>
<!-- Written by "npm run pictures". -->
<vector xmlns:android="http://schemas.android.com/apk/res/android"
    android:width="108dp"
    android:height="108dp"
    android:viewportWidth="108"
    android:viewportHeight="108">
    <group
        android:translateX="33"
        android:translateY="34">${line(sign.body, '#ffffff')}${line(sign.wing, colour.action)}
    </group>
</vector>`;
}
