import type { LokiService } from './loki.service';

/** The operations that a worker can run, with the names of their arguments in order. */
export const STORE_REQUESTS = {
  initMasterDB: ['rememberUser'],
  loadClubDataBase: ['club', 'reload'],
  closeDatabases: [],
  destroyDataBases: ['clubs'],
  remove: ['clubs'],
  rmColl: ['masterDb', 'name'],
  setClubSyncTime: ['name', 'reset', 'forceTime'],
  setGlobalSyncTime: ['name', 'reset'],
  getClubSyncTime: ['name'],
  getGlobalSyncTime: ['name'],
  upsertLoki: ['lokiInfo', 'unique', 'key'],
  debounceUpdateLoki: ['lokiUpdate', 'uniqueField'],
  upsertCollection: ['collection', 'idField', 'record'],
  upsert: ['lokiInfo', 'unique'],
  removeRows: ['collectionName', 'masterDb', 'unique', 'rmIds'],
  updateLoki: ['lokiInfo', 'unique', 'doClean'],
  nukeCollections: [],
  mergeCollection: ['data', 'collectionName', 'unique'],
  getCollectionData: ['collectionName', 'masterDb', 'unique', 'stripNested'],
  getCollectionRow: ['collectionName', 'masterDb', 'unique', '$lokiId'],
  getCollectionRowPk: ['collectionName', 'masterDb', 'unique', 'key'],
} as const satisfies Partial<Record<keyof LokiService, readonly string[]>>;

export type StoreMethod = keyof typeof STORE_REQUESTS;

/** A request to the worker. The reply has the same method and uuid. */
export interface StoreRequest {
  method: StoreMethod;
  uuid: string;
  [argument: string]: unknown;
}

export interface StoreReply {
  method: string;
  uuid: string;
  ret?: unknown;
}

/**
 * Runs a request and returns the reply. If the request fails, the reply contains the error's text.
 */
export async function answerRequest(
  store: LokiService,
  request: StoreRequest,
): Promise<StoreReply> {
  const { method, uuid } = request;
  const values = STORE_REQUESTS[method].map((name) => request[name]);
  const operation = store[method] as (...values: unknown[]) => unknown;
  try {
    return { method, uuid, ret: await operation.apply(store, values) };
  } catch (error) {
    return { method, uuid, ret: String(error) };
  }
}
