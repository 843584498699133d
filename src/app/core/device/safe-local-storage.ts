/** Replaces the browser's storage until the page closes, if that is forbidden or full. */
const memory = new Map<string, string>();

/** Some browsers throw at any access to their storage. */
function ask<T>(work: (storage: Storage) => T): T | undefined {
  try {
    return work(localStorage);
  } catch {
    return undefined;
  }
}

/** The browser's local storage, for small values that must be available without waiting. */
export const safeLocalStorage = {
  read: (key: string): string | undefined =>
    memory.get(key) ?? ask((storage) => storage.getItem(key)) ?? undefined,

  write(key: string, text: string): void {
    const isStored = ask((storage) => {
      storage.setItem(key, text);
      return true;
    });
    if (isStored) memory.delete(key);
    else memory.set(key, text);
  },

  remove(key: string): void {
    memory.delete(key);
    ask((storage) => storage.removeItem(key));
  },

  keys: (): string[] => [...new Set([...memory.keys(), ...(ask(Object.keys) ?? [])])],
};
