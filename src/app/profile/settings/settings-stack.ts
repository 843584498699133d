/** Element id of the stack of settings pages. Only one is open at a time. */
export const SETTINGS_STACK = 'editUserModal';
