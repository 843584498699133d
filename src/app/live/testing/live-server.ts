import type { Provider } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { type Mock, vi } from 'vitest';
import { ConflictWithRecoveryService } from '../../core/conflict-with-recovery.service';
import { defaultSettings, SETTINGS } from '../../core/settings';
import { ToastService } from '../../core/toast.service';
import { WebsocketService } from '../websocket.service';

/** The parts of the local server that tests of the live connection use. */
export interface LiveServer {
  origin: string;
  live: {
    failure: Record<string, unknown>;
    calls: { method: string; userAccountId: number; uuid: string; road: string }[];
    connections(userAccountId?: number): number;
    drop(userAccountId?: number, code?: number): void;
    notify(heard: () => object): void;
    sendCloser(userAccountId: number): void;
  };
  close(): Promise<void>;
}

export const hashOf = (userAccountId: number): string => `hash of ${userAccountId}`;

/** A sample account of the local server. */
export const COACH = {
  userAccountId: 4101,
  userHash: hashOf(4101),
  lastClubCode: '',
};

/**
 * Starts the real local server, and replaces the test page's websocket with one that can reach it.
 */
export async function startLiveServer(): Promise<LiveServer> {
  const { WebSocket } = await import('ws');
  vi.stubGlobal('WebSocket', WebSocket);
  const path = `${process.cwd()}/local-server/server.ts`;
  const { startLocalServer } = await import(/* @vite-ignore */ path);
  const server = await startLocalServer({ app: '.' });
  const people = `${process.cwd()}/local-server/samples/accounts.ts`;
  const { accounts } = await import(/* @vite-ignore */ people);
  // Replace the random ids that the server creates at each start.
  for (const { user } of accounts(server.store)) {
    user.uniqueIdentifier = hashOf(user.userAccountId);
  }
  return server;
}

export interface LiveClient {
  service: WebsocketService;
  toasts: string[];
  /** Called when the server reports that it is recovering. */
  recovering: Mock;
}

/** Creates the app's client for that server; `more` provides further services for a test. */
export function liveClient(server: LiveServer, more: Provider[] = []): LiveClient {
  const recovering = vi.fn();
  const toasts: string[] = [];
  const presentToast = (message: string) => void toasts.push(message);
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService({ lang: 'en' }),
      { provide: SETTINGS, useValue: defaultSettings(server.origin) },
      { provide: ToastService, useValue: { presentToast } },
      { provide: ConflictWithRecoveryService, useValue: { wsReport: recovering } },
      ...more,
    ],
  });
  return { service: TestBed.inject(WebsocketService), toasts, recovering };
}

/** Waits until a check succeeds. The test's fake clock stands still meanwhile. */
export async function until(check: () => boolean): Promise<void> {
  for (let turns = 0; turns < 100_000; turns++) {
    if (check()) return;
    // Some versions of Node wait for a timer of 0 ms before they use a connection again.
    if (vi.isFakeTimers()) vi.advanceTimersByTime(0);
    await new Promise((resolve) => setImmediate(resolve));
  }
  throw new Error(`Never happened: ${check}`);
}
