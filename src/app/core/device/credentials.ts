import { isNativeApp } from './platform';

/**
 * The phone's keychain or keystore. Resolves to the module, because plugins seem to have every
 * method, even `then`, and a promise would wait for that.
 */
const secureStore = () => import('capacitor-secure-storage-plugin');

/** The browser's own password store, where it exists. */
interface PasswordCredentialConstructor {
  new (entry: { id: string; password: string }): Credential;
}

/**
 * Keeps the password of a remembered account only in the platform's credential store. Most browsers
 * return a password only after asking the user, so a web sign-in relies on the server's session.
 */
export const credentials = {
  async keep(userName: string, password: string): Promise<void> {
    if (isNativeApp()) {
      const { SecureStoragePlugin } = await secureStore();
      await SecureStoragePlugin.set({ key: userName, value: password });
      return;
    }
    const { PasswordCredential } = window as { PasswordCredential?: PasswordCredentialConstructor };
    if (!PasswordCredential || !isSecureContext) return;
    await navigator.credentials
      .store(new PasswordCredential({ id: userName, password }))
      .catch(() => undefined);
  },

  async read(userName: string): Promise<string | undefined> {
    if (isNativeApp()) {
      const { SecureStoragePlugin } = await secureStore();
      return (await SecureStoragePlugin.get({ key: userName })).value ?? undefined;
    }
    if (!('PasswordCredential' in window) || !isSecureContext) return undefined;
    const wish = { password: true, mediation: 'silent' } as CredentialRequestOptions;
    const found = await navigator.credentials.get(wish).catch(() => null);
    const credential = found as (Credential & { password?: string }) | null;
    return credential?.id === userName ? credential.password : undefined;
  },

  async forget(userName: string): Promise<void> {
    if (isNativeApp()) {
      const { SecureStoragePlugin } = await secureStore();
      // Fails if nothing is stored.
      await SecureStoragePlugin.remove({ key: userName }).catch(() => undefined);
      return;
    }
    await navigator.credentials?.preventSilentAccess?.().catch(() => undefined);
  },
};
