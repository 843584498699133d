/** A call over the live connection: its method and that method's own fields. */
export interface WsSendData {
  method: string;
  club?: string;
  metadata?: CallMetadata;
  queueData?: QueueOptions;
  userAccountId?: number;
  userHash?: string;
  appId?: string;
  [field: string]: unknown;
}

export interface CallMetadata {
  /** Names the one call; its reply carries it too. */
  uuid?: string;
  deviceUuid?: string;
  maxMemoryUsed?: number;
  [field: string]: unknown;
}

export interface QueueOptions {
  /** Later unsent calls of the method are dropped while one is under way. */
  noDuplicates?: boolean;
  /** A new call is dropped while any call of its method waits in the queue. */
  noDuplicatesOnQueue?: boolean;
}

/** A message of the live connection as its listeners get it; empty at first. */
export interface SocketData {
  /** "r_" and the method for a reply, "b_" and the method for a broadcast. */
  method?: string;
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- each method has its own payload
  data?: any;
  /** Whose connection the message came over. */
  userAccountId?: number;
  clubCode?: string;
  // eslint-disable-next-line @typescript-eslint/no-explicit-any
  broadcastData?: any;
  responseType?: string;
  responseMessage?: string;
  metadata?: CallMetadata;
}
