import type { Signal, WritableSignal } from '@angular/core';
import { pictureBack } from '../core/load-when-wanted';
import { DEFAULT_PORTRAIT } from './portrait';

/** Shows the default portrait in place of one that did not load, until that can be loaded. */
export async function awaitPortrait(
  address: WritableSignal<string>,
  person: Signal<unknown>,
  host: Element,
): Promise<void> {
  const [user, failed] = [person(), address()];
  address.set(DEFAULT_PORTRAIT);
  // Long lists reuse their rows for other people.
  const isWanted = () => host.isConnected && person() === user && address() === DEFAULT_PORTRAIT;
  if (await pictureBack(failed, isWanted)) address.set(failed);
}
