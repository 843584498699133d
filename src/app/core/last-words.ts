/** Words with their place; an empty text says that there are none any more. */
export interface LastWord {
  place: string;
  text: string;
  /** Epoch ms. */
  since: number;
}

/**
 * The device's store answers a moment later, and a page that is closed or reloaded has no such moment.
 * What is small is therefore written here at once, and the rest when the page ends, until the store has it.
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

  forget(owner: string, place?: string): void {
    const places = place === undefined ? this.read(owner).map((word) => word.place) : [place];
    for (const one of places) localStorage.removeItem(keyOf(owner, one));
  },

  /** The oldest first. */
  read(owner: string): LastWord[] {
    return Object.entries({ ...localStorage })
      .filter(([key]) => key.startsWith(keyOf(owner, '')))
      .map(([, entry]): LastWord => JSON.parse(entry))
      .sort((one, other) => one.since - other.since);
  },

  /** Those who begin so and have something in the place. */
  owners(start: string, place: string): string[] {
    const [begin, end] = [`${START}${start}`, keyOf('', place).slice(START.length)];
    return Object.keys({ ...localStorage })
      .filter((key) => key.startsWith(begin) && key.endsWith(end))
      .map((key) => key.slice(START.length, -end.length));
  },
};

const START = 'last words of ';

const keyOf = (owner: string, place: string): string => `${START}${owner}: ${place}`;
