/** Ms that the server has to answer. */
const PATIENCE = 5000;

/** The question as the server takes it, beside all calls. */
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

/** One question for a sign of life over the socket, and what follows from the answer. */
export class Ping {
  private waiting = false;
  private timer: ReturnType<typeof setTimeout> | undefined;
  private success = (): void => {};

  /** Throws when `send` does; `fail` has run then. */
  ask(send: () => void, success: () => void, fail: () => void): void {
    this.success = success;
    this.waiting = true;
    try {
      send();
    } catch (error) {
      fail();
      throw error;
    }
    this.forget();
    this.timer = setTimeout(() => {
      if (!this.waiting) return;
      this.waiting = false;
      fail();
    }, PATIENCE);
  }

  /** An answer that comes after the failure changes nothing any more. */
  answered(): void {
    if (!this.waiting) return;
    this.waiting = false;
    this.success();
  }

  /** Stops waiting for the answer: a new connection tells more. */
  forget(): void {
    clearTimeout(this.timer);
  }
}
