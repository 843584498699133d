import type { Page } from '@playwright/test';

/** A native call of the app: which plugin, which method, with what. */
export interface NativeCall {
  plugin: string;
  method: string;
  options?: unknown;
}

interface PhoneWindow {
  phone: { calls: NativeCall[]; emit(event: string, detail: unknown): void };
}

/**
 * Stands in for the phone under the app's web view: every plugin is there, answers what the table
 * says, and tells events when a test emits them. Runs in the page before the app does.
 */
export function installPhone(): void {
  const answers: Record<string, unknown> = {
    'App.getInfo': { name: 'Kestrova', id: 'test.kestrova', build: '1', version: '1.0.0' },
    'Device.getInfo': { platform: 'android', osVersion: '16', model: 'Test', memUsed: 104_857_600 },
    'Device.getId': { identifier: 'test-phone' },
    // The camera's latest photo.
    'Camera.getPhoto': { webPath: './assets/gfx/bg1.jpg' },
    'LocalNotifications.areEnabled': { value: true },
    'PushNotifications.requestPermissions': { receive: 'granted' },
    'DebugBuild.isDebug': { value: false },
    'Network.getStatus': { connected: true, connectionType: 'wifi' },
  };
  /** The keychain outlasts a restart of the app. */
  const keychain: Record<string, (entry: { key: string; value: string }) => unknown> = {
    set: ({ key, value }) => sessionStorage.setItem(`keychain ${key}`, value),
    get: ({ key }) => ({ value: sessionStorage.getItem(`keychain ${key}`) }),
    remove: ({ key }) => sessionStorage.removeItem(`keychain ${key}`),
  };
  const calls: NativeCall[] = [];
  const listeners: Record<string, ((detail: unknown) => void)[]> = {};
  type Fits = (header: { name: string }) => boolean;
  // A plugin handed on by a promise would be asked for "then", which no plugin has.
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
        // A file gets the address that its place has on a phone.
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

/** Has the phone tell the app something: "PushNotifications.registration" and its detail. */
export function emit(page: Page, event: string, detail: unknown): Promise<void> {
  return page.evaluate(
    ([name, what]) => (window as unknown as PhoneWindow).phone.emit(name as string, what),
    [event, detail],
  );
}

const callsOf = (page: Page) => page.evaluate(() => (window as unknown as PhoneWindow).phone.calls);

/** The native methods that the app has called so far: "PushNotifications.register". */
export async function nativeCalls(page: Page): Promise<string[]> {
  return (await callsOf(page)).map(({ plugin, method }) => `${plugin}.${method}`);
}

/** The places of the files that a method was called for, such as "deleteFile". */
export async function filesOf(page: Page, method: string): Promise<string[]> {
  const calls = (await callsOf(page)).filter((call) => call.method === method);
  return calls.map(({ options }) => (options as { path: string }).path);
}
