/** The stack of settings pages, of which one is open at most. */
export const SETTINGS_STACK = 'editUserModal';

function settingsStack(): HTMLIonNavElement | null {
  return document.getElementById(SETTINGS_STACK) as HTMLIonNavElement | null;
}

/** Back to the account's details, from the page that was laid over them. */
export function backToDetails(): void {
  void settingsStack()?.pop();
}
