/** Callbacks for events of the connection. */
export interface PushHandlers {
  /** Called for each opened connection, including automatic reconnects. */
  onOpen(): void;
  onMessage(text: string): void;
  onClose(status: number): void;
  onError(): void;
  /** Called if the connection could not be opened. */
  onTransportFailure(): void;
  /** Called after the client has disconnected because the server was silent for too long. */
  onClientTimeout(): void;
}

export interface PushRequest extends PushHandlers {
  url: string;
  contentType: string;
  /** Delay before an automatic reconnect; ms. */
  reconnectInterval: number;
  /** Number of automatic reconnects after a loss. */
  maxReconnectOnClose: number;
  /** The client disconnects if the server is silent for this long; ms. */
  timeout: number;
}

/**
 * The server's first message: tracking id, heartbeat interval in seconds, and text of the
 * heartbeats.
 */
const GREETING = /^([\w-]+)\|(\d+)\|([^|]*)\|?$/;
/** Without that message, the connection counts as open after this time; ms. */
const GREETING_TIMEOUT_MS = 1000;

/**
 * A websocket connection that uses the server's push protocol. The server first sends a tracking
 * id, which identifies the client after a reconnect, and then heartbeats that keep the connection
 * open.
 */
export class PushConnection {
  /** Identifies this client on the server; undefined until the server's first message. */
  trackingId: string | undefined;
  private readonly request: PushRequest;
  private socket: WebSocket | undefined;
  private heartbeat = '';
  private greeted = false;
  private reconnects = 0;
  private reconnectTimer: ReturnType<typeof setTimeout> | undefined;
  private silenceTimer: ReturnType<typeof setTimeout> | undefined;
  private greetingTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(request: PushRequest) {
    this.request = request;
    this.open();
    this.listen();
  }

  /**
   * Sends a text. Throws if the connection isn't open, because the browser would drop the text
   * silently.
   */
  push(text: string): void {
    if (this.socket?.readyState !== WebSocket.OPEN) throw new Error('The connection is not open.');
    this.socket.send(text);
  }

  unsubscribe(): void {
    clearTimeout(this.reconnectTimer);
    clearTimeout(this.silenceTimer);
    clearTimeout(this.greetingTimer);
    const { socket } = this;
    this.socket = undefined;
    if (!socket) return;
    socket.onmessage = socket.onclose = socket.onerror = null;
    // Browsers log a warning if a socket is closed while it is still connecting.
    if (socket.readyState === WebSocket.CONNECTING) socket.onopen = () => socket.close();
    else socket.close();
  }

  private open(): void {
    const { request } = this;
    const socket = new WebSocket(this.address());
    this.socket = socket;
    this.greeted = false;
    let opened = false;
    socket.onopen = () => {
      opened = true;
      this.reconnects = 0;
      this.listen();
      this.greetingTimer = setTimeout(() => this.welcome(), GREETING_TIMEOUT_MS);
    };
    socket.onmessage = ({ data }) => {
      this.listen();
      const isProtocol = this.isProtocol(String(data));
      this.welcome();
      if (!isProtocol) request.onMessage(String(data));
    };
    socket.onerror = () => request.onError();
    socket.onclose = ({ code }) => {
      clearTimeout(this.greetingTimer);
      this.reconnectLater();
      if (opened) request.onClose(statusOf(code));
      else request.onTransportFailure();
    };
  }

  /** Calls `onOpen` once for each connection, when the server knows which client it belongs to. */
  private welcome(): void {
    if (this.greeted) return;
    this.greeted = true;
    clearTimeout(this.greetingTimer);
    this.request.onOpen();
  }

  private address(): string {
    const fields = new URLSearchParams({
      'X-Atmosphere-Transport': 'websocket',
      'X-Atmosphere-tracking-id': this.trackingId ?? '0',
      'X-atmo-protocol': 'true',
      'Content-Type': this.request.contentType,
    });
    return `${this.request.url}&${fields}`;
  }

  private isProtocol(text: string): boolean {
    const greeting = GREETING.exec(text);
    if (greeting) [, this.trackingId, , this.heartbeat] = greeting;
    return !!greeting || !text.trim() || text === this.heartbeat;
  }

  private reconnectLater(): void {
    if (this.reconnects >= this.request.maxReconnectOnClose) return;
    this.reconnects++;
    this.reconnectTimer = setTimeout(() => this.open(), this.request.reconnectInterval);
  }

  private listen(): void {
    clearTimeout(this.silenceTimer);
    this.silenceTimer = setTimeout(() => {
      this.unsubscribe();
      this.request.onClientTimeout();
    }, this.request.timeout);
  }
}

/**
 * Converts a close code to a status. Servers add 4000 to the status, because lower codes are
 * reserved.
 */
function statusOf(code: number): number {
  return code >= 4100 && code < 4600 ? code - 4000 : code;
}
