/**
 * Ignores files that are dropped where nothing takes them. Otherwise the browser would open them in
 * place of the app, or in a new tab.
 */
export function ignoreStrayDrops(): void {
  for (const type of ['dragover', 'drop'] as const) {
    document.addEventListener(type, (event) => {
      const { dataTransfer, defaultPrevented, target } = event;
      const isTaken = defaultPrevented || (target as Element).matches?.('[type="file"]');
      if (isTaken || !dataTransfer?.types.includes('Files')) return;
      event.preventDefault();
      dataTransfer.dropEffect = 'none';
    });
  }
}
