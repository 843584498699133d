import type { Page } from '@playwright/test';

/** A call from the app to a native plugin. */
export interface NativeCall {
  plugin: string;
  method: string;
  options?: unknown;
}

interface PhoneWindow {
  phone: { calls: NativeCall[]; emit(event: string, detail: unknown): void };
}

/**
 * Replaces the phone's native side: every plugin exists, answers as listed here, and sends events
 * when a test emits them. Runs in the page before the app does.
 */
export function installPhone(): void {
  const answers: Record<string, unknown> = {
    'App.getInfo': { name: 'Kestrova', id: 'test.kestrova', build: '1', version: '1.0.0' },
    'Device.getInfo': { platform: 'android', osVersion: '16', model: 'Test', memUsed: 104_857_600 },
    'Device.getId': { identifier: 'test-phone' },
    'Camera.getPhoto': { webPath: './assets/gfx/bg1.jpg' },
    'LocalNotifications.areEnabled': { value: true },
    'PushNotifications.requestPermissions': { receive: 'granted' },
    'DebugBuild.isDebug': { value: false },
    'Network.getStatus': { connected: true, connectionType: 'wifi' },
  };
  /** Stored passwords survive a restart of the app. */
  const keychain: Record<string, (entry: { key: string; value: string }) => unknown> = {
    set: ({ key, value }) => sessionStorage.setItem(`keychain ${key}`, value),
    get: ({ key }) => ({ value: sessionStorage.getItem(`keychain ${key}`) }),
    remove: ({ key }) => sessionStorage.removeItem(`keychain ${key}`),
  };
  const calls: NativeCall[] = [];
  const listeners: Record<string, ((detail: unknown) => void)[]> = {};
  type Fits = (header: { name: string }) => boolean;
  // Claims that every method exists except "then": with it, a plugin would look like a promise.
  const findMethod = (fits: Fits) =>
    fits({ name: 'then' })
      ? undefined
      : { rtype: fits({ name: 'addListener' }) ? 'callback' : 'promise' };
  Object.assign(window, {
    androidBridge: {},
    Capacitor: {
      PluginHeaders: { find: () => ({ methods: { find: findMethod } }) },
      nativePromise: async (plugin: string, method: string, options?: unknown) => {
        calls.push({ plugin, method, options });
        if (plugin === 'SecureStoragePlugin') {
          return keychain[method](options as { key: string; value: string });
        }
        if (method === 'removeAllListeners') {
          for (const event of Object.keys(listeners)) {
            if (event.startsWith(`${plugin}.`)) delete listeners[event];
          }
        }
        // Files get the address that they would have on a phone.
        if (method === 'writeFile') {
          return { uri: `file:///cache/${(options as { path: string }).path}` };
        }
        return answers[`${plugin}.${method}`] ?? {};
      },
      nativeCallback: async (
        plugin: string,
        _method: string,
        { eventName }: { eventName: string },
        listener: (detail: unknown) => void,
      ) => {
        (listeners[`${plugin}.${eventName}`] ??= []).push(listener);
        return '1';
      },
    },
    phone: {
      calls,
      emit: (event: string, detail: unknown) =>
        listeners[event]?.forEach((listener) => listener(detail)),
    },
  });
}

/** Sends the app a native event, such as "PushNotifications.registration". */
export function emit(page: Page, event: string, detail: unknown): Promise<void> {
  return page.evaluate(
    ([name, what]) => (window as unknown as PhoneWindow).phone.emit(name as string, what),
    [event, detail],
  );
}

const callsOf = (page: Page) => page.evaluate(() => (window as unknown as PhoneWindow).phone.calls);

/** Returns the native methods called so far, such as "PushNotifications.register". */
export async function nativeCalls(page: Page): Promise<string[]> {
  return (await callsOf(page)).map(({ plugin, method }) => `${plugin}.${method}`);
}

/** Returns the paths of the files for which a method was called, such as "deleteFile". */
export async function filesOf(page: Page, method: string): Promise<string[]> {
  const calls = (await callsOf(page)).filter((call) => call.method === method);
  return calls.map(({ options }) => (options as { path: string }).path);
}
