/** Words with their place; an empty text says that there are none any more. */
export interface LastWord {
  place: string;
  text: string;
  /** Epoch ms. */
  since: number;
}

/**
 * The device's store answers a moment later, and a page that is closed or reloaded has no such moment.
 * What is typed is therefore written here at once, until the store has it.
 */
export const lastWords = {
  /** Gives what frees the place when the store has it, unless more was typed meanwhile. */
  write(owner: string, word: LastWord): () => void {
    const key = keyOf(owner, word.place);
    const entry = JSON.stringify(word);
    try {
      localStorage.setItem(key, entry);
    } catch {
      // It is full, or nothing may be stored here: the store alone has to do.
    }
    return () => {
      if (localStorage.getItem(key) === entry) localStorage.removeItem(key);
    };
  },

  forget(owner: string): void {
    for (const { place } of this.read(owner)) localStorage.removeItem(keyOf(owner, place));
  },

  read(owner: string): LastWord[] {
    return Object.entries({ ...localStorage })
      .filter(([key]) => key.startsWith(keyOf(owner, '')))
      .map(([, entry]) => JSON.parse(entry));
  },
};

const keyOf = (owner: string, place: string): string => `last words of ${owner}: ${place}`;
