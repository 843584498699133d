import { smallStore } from '../core/device/small-store';

const KEY = 'kestrovaLastOwnChange';

/**
 * Call this when the user has saved, moved or deleted an item, or posted in the forum. Saved
 * searches that are older are then repeated, because they may lack a new item or show a deleted one.
 */
export const noteOwnChange = (): void => smallStore.write(KEY, String(Date.now()));

/** When the user last changed an item, in epoch ms; 0 if never. */
export const lastOwnChange = (): number => Number(smallStore.read(KEY)) || 0;
