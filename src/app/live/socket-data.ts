/** A call over the live connection, with the fields of its method. */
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
  /** Identifies the call; its reply contains the same uuid. */
  uuid?: string;
  deviceUuid?: string;
  maxMemoryUsed?: number;
  [field: string]: unknown;
}

export interface QueueOptions {
  /** Whether later unsent calls of the method are dropped while one is pending. */
  noDuplicates?: boolean;
  /** Whether the call is dropped if the queue already contains one of its method. */
  noDuplicatesOnQueue?: boolean;
}

/** A message of the live connection, as the sections get it; the first one is empty. */
export interface SocketData {
  /** "r_" plus the method for a reply, "b_" plus the method for a broadcast. */
  method?: string;
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- each method has its own payload
  data?: any;
  /** The account whose connection received the message. */
  userAccountId?: number;
  clubCode?: string;
  // eslint-disable-next-line @typescript-eslint/no-explicit-any
  broadcastData?: any;
  responseType?: string;
  responseMessage?: string;
  metadata?: CallMetadata;
}
