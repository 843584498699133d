import { collection, type Store } from '../store.ts';

/** A link to somebody else's plan in the receiver's folders. */
export interface ReceivedPlan {
  userAccountId: number;
  sessionEntityId: number;
  senderId: number;
  /** The receiver's folder with the link; the personal folder if absent. */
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

/** Adds a plan to the receiver's personal folder, unless it is there already. */
export function receivePlan(store: Store, received: ReceivedPlan): void {
  if (receivedPlan(store, received.sessionEntityId, received.userAccountId)) return;
  receivedPlans(store).push(received);
}
