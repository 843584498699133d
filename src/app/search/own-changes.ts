import { safeLocalStorage } from '../core/device/safe-local-storage';

const KEY = 'kestrovaLastOwnChange';

/**
 * Call this when the user has saved, moved or deleted an item, or posted in the forum. Saved
 * searches that are older are then repeated, because they may lack a new item or show a deleted one.
 */
export const noteOwnChange = (): void => safeLocalStorage.write(KEY, String(Date.now()));

/** When the user last changed an item, in epoch ms; 0 if never. */
export const lastOwnChange = (): number => Number(safeLocalStorage.read(KEY)) || 0;
