/** What the client tells about its connection. */
export interface PushHandlers {
  /** Told for each connection, also for those that the client made again by itself. */
  onOpen(): void;
  onMessage(text: string): void;
  onClose(status: number): void;
  onError(): void;
  /** An opening failed. */
  onTransportFailure(): void;
  /** The server was silent for too long; the client has given up. */
  onClientTimeout(): void;
}

export interface PushRequest extends PushHandlers {
  url: string;
  contentType: string;
  /** Ms between a loss and the client's own attempt to connect again. */
  reconnectInterval: number;
  /** How many attempts the client makes by itself after a loss. */
  maxReconnectOnClose: number;
  /** Ms without a word from the server after which the client gives up. */
  timeout: number;
}

/** The server's first words: tracking id, seconds between its heartbeats, and their text. */
const GREETING = /^([\w-]+)\|(\d+)\|([^|]*)\|?$/;
/** Ms after which a connection counts as open without them. */
const GREETING_PATIENCE = 1000;

/**
 * A connection that speaks the server's push protocol over a websocket. The server greets with a
 * tracking id, by which it knows the client again after a reconnect, and keeps the line alive with
 * heartbeats.
 */
export class PushConnection {
  /** By which the server knows this client; absent until it greeted. */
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

  /** Throws when the connection is not open, since the browser would drop the text in silence. */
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
    // Browsers complain about a socket that is closed before it was open.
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
      this.greetingTimer = setTimeout(() => this.welcome(), GREETING_PATIENCE);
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

  /** Tells once that the connection is open: from then on the server knows whose calls come. */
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

/** Servers close with 4000 and the status, since lower codes belong to the websocket itself. */
function statusOf(code: number): number {
  return code >= 4100 && code < 4600 ? code - 4000 : code;
}
