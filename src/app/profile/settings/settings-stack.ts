/** Element id of the stack of settings pages. Only one is open at a time. */
export const SETTINGS_STACK = 'editUserModal';

function settingsStack(): HTMLIonNavElement | null {
  return document.getElementById(SETTINGS_STACK) as HTMLIonNavElement | null;
}

/** Closes the current settings page and returns to the account details. */
export function backToDetails(): void {
  void settingsStack()?.pop();
}
