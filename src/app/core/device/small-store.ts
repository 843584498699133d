/** Stands in, for as long as the page lasts, where the browser stores nothing, or nothing more. */
const memory = new Map<string, string>();

/** Some browsers throw as soon as their storage is named. */
function ask<T>(work: (storage: Storage) => T): T | undefined {
  try {
    return work(localStorage);
  } catch {
    return undefined;
  }
}

/** The browser's own storage, for what is small and has to be there at once. */
export const smallStore = {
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
