import { collection, type Store } from '../store.ts';

/** A colleague's plan that somebody keeps among their own: a link, never a copy. */
export interface ReceivedPlan {
  userAccountId: number;
  sessionEntityId: number;
  senderId: number;
  /** The receiver's folder that holds the link; the personal one when absent. */
  sessionFolderId?: number;
}

export const receivedPlans = collection<ReceivedPlan>(
  'receivedPlans',
  () => [{ userAccountId: 4101, sessionEntityId: 100_152, senderId: 4102 }],
  'userAccountId',
);

export function receivedPlan(
  store: Store,
  sessionEntityId: number,
  userAccountId: number,
): ReceivedPlan | undefined {
  return receivedPlans(store).find(
    (one) => one.sessionEntityId === sessionEntityId && one.userAccountId === userAccountId,
  );
}

/** Puts a plan into the receiver's personal folder, once. */
export function receivePlan(store: Store, received: ReceivedPlan): void {
  if (receivedPlan(store, received.sessionEntityId, received.userAccountId)) return;
  receivedPlans(store).push(received);
}
