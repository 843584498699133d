/*
 * Starts a headless Chromium with a throwaway profile and drives its blank page over a WebSocket.
 * `open` has to finish first, since it alone builds the object, with the socket already connected.
 * After that, `order` sends numbered commands and waits for the reply with the same number, and
 * `read` builds on it. `close` ends the process and deletes the profile.
 */
import { type ChildProcess, spawn } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { findChromium } from '../setup.mjs';

const QUIET = [
  '--headless',
  '--disable-gpu',
  '--no-first-run',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-sync',
  '--remote-debugging-port=0',
];
/** Chromium can't use its sandbox when it runs as root. */
const WALLS = process.getuid?.() === 0 ? ['--no-sandbox'] : [];

interface Reply {
  id?: number;
  result?: { result?: { value?: unknown } };
  error?: { message: string };
}

/**
 * A page in a browser without Playwright. Playwright asks the browser for the origin of every
 * error, which makes it parse the whole app again at each start.
 */
export class BarePage {
  private last = 0;
  private readonly waiting = new Map<number, (reply: Reply) => void>();

  private readonly browser: ChildProcess;
  private readonly memory: string;
  private readonly socket: WebSocket;

  private constructor(browser: ChildProcess, memory: string, socket: WebSocket) {
    this.browser = browser;
    this.memory = memory;
    this.socket = socket;
    socket.onmessage = ({ data }) => {
      const reply: Reply = JSON.parse(data);
      // Events carry no id and look up 0. Since `++this.last` makes 1 the first id, nothing waits
      // there and they are dropped.
      this.waiting.get(reply.id ?? 0)?.(reply);
    };
  }

  static async open(): Promise<BarePage> {
    const memory = mkdtempSync(join(tmpdir(), 'bare-page-'));
    const options = [...QUIET, ...WALLS, `--user-data-dir=${memory}`, 'about:blank'];
    const browser = spawn(findChromium(), options, { stdio: ['ignore', 'ignore', 'pipe'] });
    const address = await new Promise<string>((resolve) => {
      // Port 0 lets the browser pick a free port, so its address is known only from this output.
      browser.stderr.on('data', (text) => {
        const found = /ws:\S+/.exec(`${text}`)?.[0];
        if (found) resolve(found);
      });
    });
    // The leading slash replaces the path of the browser's own socket but keeps host and port.
    const pages = await fetch(new URL('/json/list', address.replace('ws:', 'http:')));
    const [{ webSocketDebuggerUrl }] = await pages.json();
    const socket = new WebSocket(webSocketDebuggerUrl);
    await new Promise((resolve) => socket.addEventListener('open', resolve));
    return new BarePage(browser, memory, socket);
  }

  /** Sends a command of the DevTools protocol. */
  async order(method: string, params: object = {}): Promise<Reply['result']> {
    const id = ++this.last;
    const answer = new Promise<Reply>((resolve) => this.waiting.set(id, resolve));
    this.socket.send(JSON.stringify({ id, method, params }));
    const { result, error } = await answer;
    this.waiting.delete(id);
    if (error) throw new Error(`${method}: ${error.message}`);
    return result;
  }

  /**
   * Gives primitives such as numbers and strings; an object arrives without a `value`, hence as
   * undefined.
   */
  async read(expression: string): Promise<unknown> {
    return (await this.order('Runtime.evaluate', { expression }))?.result?.value;
  }

  async close(): Promise<void> {
    // Listens before the kill so that the exit can't be missed; the folder is deleted only once
    // the browser has stopped using it.
    const ended = new Promise((resolve) => this.browser.once('exit', resolve));
    this.browser.kill();
    await ended;
    rmSync(this.memory, { recursive: true, force: true, maxRetries: 5 });
  }
}
