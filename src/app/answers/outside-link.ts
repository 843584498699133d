/** Lets the browser open a link outside the app, without access to this window. */
export function openOutside(link: HTMLAnchorElement): void {
  link.target = '_system';
  link.rel = 'noopener';
}

/** Whether the user asks the browser to open the pressed link in another tab or window. */
export const opensNewTab = ({ ctrlKey, metaKey, shiftKey }: MouseEvent): boolean =>
  ctrlKey || metaKey || shiftKey;
