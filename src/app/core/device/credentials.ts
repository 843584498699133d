import { isNativeApp } from './platform';

/** The phone's keychain or keystore; the module, since a plugin handed on by a promise answers "then". */
const secureStore = () => import('capacitor-secure-storage-plugin');

/** The browser's own password store, where it exists. */
interface PasswordCredentialConstructor {
  new (entry: { id: string; password: string }): Credential;
}

/**
 * Keeps the password of a remembered account in the platform's credential store, and nowhere else.
 * Browsers take a password and mostly give it back only after asking the user, so a web sign-in
 * rests on the server's session.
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
      // It fails where nothing is kept.
      await SecureStoragePlugin.remove({ key: userName }).catch(() => undefined);
      return;
    }
    await navigator.credentials?.preventSilentAccess?.().catch(() => undefined);
  },
};
