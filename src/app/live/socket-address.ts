export interface SocketIdentity {
  /** Counts the connections of this run. */
  instance: number;
  userAccountId: number | undefined;
  appId: string;
  /** Of a connection made by scanning a code, before anybody is known. */
  qrId?: string;
}

/** Where the chat server takes live connections; `host` may be written as that of a page. */
export function chatPrefix(host: string): string {
  return `${host.replace(/^http/, 'ws')}/servlet/chat?`;
}

export function socketAddress(prefix: string, identity: SocketIdentity): string {
  const { instance, userAccountId, appId, qrId } = identity;
  const userId = qrId ? -1 : userAccountId;
  const address = `${prefix}ci=${instance}&userId=${userId}&appId=${appId}`;
  return qrId ? `${address}&qrId=${encodeURIComponent(qrId)}` : address;
}
