import 'fake-indexeddb/auto';

// The test browser knows no media queries: none fits.
window.matchMedia ??= (media) => ({ media, matches: false }) as MediaQueryList;
