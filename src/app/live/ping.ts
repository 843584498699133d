/** Timeout for the answer; ms. */
const TIMEOUT_MS = 5000;

/** Returns a ping in the server's format, which differs from that of calls. */
export function pingMessage(asker: {
  appId: string;
  userAccountId: number | undefined;
  userName: string;
  activeWidget?: string;
}): string {
  const { appId, userAccountId, userName, activeWidget } = asker;
  return JSON.stringify({
    author: 'Kestrova',
    message: 'Pinging server',
    room: '--',
    appId,
    userAccountId,
    admin: false,
    userName,
    currentSportCode: -1,
    payload: '',
    ping: true,
    ...(activeWidget && { activeWidget }),
  });
}

/** Asks the server over the socket whether it is still there. */
export class Ping {
  private waiting = false;
  private timer: ReturnType<typeof setTimeout> | undefined;
  private success = (): void => {};

  /** Sends a ping. If `send` throws, calls `fail` and throws the same error. */
  ask(send: () => void, success: () => void, fail: () => void): void {
    this.forget();
    this.success = success;
    this.waiting = true;
    try {
      send();
    } catch (error) {
      this.forget();
      fail();
      throw error;
    }
    this.timer = setTimeout(() => {
      if (!this.waiting) return;
      this.waiting = false;
      fail();
    }, TIMEOUT_MS);
  }

  /** Handles an answer; ignores it if no ping is waiting for one. */
  answered(): void {
    if (!this.waiting) return;
    this.waiting = false;
    this.success();
  }

  /** Stops waiting for an answer, for example because there is a new connection. */
  forget(): void {
    this.waiting = false;
    clearTimeout(this.timer);
  }
}
