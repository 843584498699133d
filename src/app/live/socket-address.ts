export interface SocketIdentity {
  /** Number of the connection, counted since the app was started. */
  instance: number;
  userAccountId: number | undefined;
  appId: string;
  /** Set if the connection is opened by scanning a QR code, before the user is known. */
  qrId?: string;
}

/** Returns the chat server's address for live connections. `host` may begin with "http". */
export function chatPrefix(host: string): string {
  return `${host.replace(/^http/, 'ws')}/servlet/chat?`;
}

export function socketAddress(prefix: string, identity: SocketIdentity): string {
  const { instance, userAccountId, appId, qrId } = identity;
  const userId = qrId ? -1 : userAccountId;
  const address = `${prefix}ci=${instance}&userId=${userId}&appId=${appId}`;
  return qrId ? `${address}&qrId=${encodeURIComponent(qrId)}` : address;
}
