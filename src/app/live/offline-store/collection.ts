/** A record of the offline store. `$loki` and `meta` are added when it is stored. */
export interface Row {
  /** The row's number in its collection. */
  $loki?: number;
  /**
   * `revision` starts at 0 and grows by one with each update; `updated` is missing until the first
   * of them.
   */
  meta?: { revision: number; created: number; updated?: number };
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- a collection keeps any record
  [field: string]: any;
}

/**
 * Holds just the names of the key fields, since the indexes are built again from the rows on
 * loading.
 */
export interface StoredCollection {
  keys: string[];
  rows: Row[];
}

/** A collection of rows with unique key fields. Rows are copied when they are read or written. */
export class Collection {
  private readonly rows = new Map<number, Row>();
  /**
   * Key field, then value, then the `$loki` number of the row that has it.
   */
  private readonly keys = new Map<string, Map<unknown, number>>();
  private next = 1;
  private readonly changed: () => void;

  constructor(changed: () => void, stored?: StoredCollection) {
    this.changed = changed;
    for (const row of stored?.rows ?? []) {
      const id = row.$loki ?? this.next;
      this.rows.set(id, { ...row, $loki: id });
      // Keeps `next` above the highest stored number: rows 3 and 7 make it 8.
      this.next = Math.max(this.next, id + 1);
    }
    this.useKeys(stored?.keys ?? []);
  }

  /** Makes these fields unique keys. */
  useKeys(fields: readonly string[]): void {
    for (const field of fields) {
      if (this.keys.has(field)) continue;
      const index = new Map<unknown, number>();
      // Rows without the field stay out of the index, so several rows may lack the same key.
      for (const [id, row] of this.rows) if (row[field] !== undefined) index.set(row[field], id);
      this.keys.set(field, index);
    }
  }

  all(): Row[] {
    return [...this.rows.values()].map((row) => ({ ...row }));
  }

  get(id: number | undefined): Row | undefined {
    const row = id === undefined ? undefined : this.rows.get(id);
    return row && { ...row };
  }

  by(field: string, value: unknown): Row | undefined {
    // Makes the field a unique key on first use, so later writes with a duplicate value throw.
    this.useKeys([field]);
    return this.get(this.keys.get(field)?.get(value));
  }

  /**
   * A `$loki` or `meta` that the caller passes is dropped; the row gets a new number.
   */
  insert({ $loki: _id, meta: _meta, ...row }: Row): void {
    const id = this.next;
    // Throws on a duplicate key before anything is stored and before the number is used up.
    this.index({ ...row, $loki: id });
    this.next++;
    this.rows.set(id, { ...row, $loki: id, meta: { revision: 0, created: Date.now() } });
    this.changed();
  }

  /** Replaces the row with the same `$loki` number. */
  update(row: Row): void {
    const old = this.get(row.$loki);
    if (!old?.$loki || !old.meta) throw new Error('There is no such row to update.');
    // Has to come before the changes below: if a key belongs to another row, it throws and the old
    // row stays as it was.
    this.index(row);
    for (const [field, index] of this.keys) {
      // Frees the old value. If a key goes from 'a' to 'b', 'b' is indexed above and 'a' is
      // released here.
      if (old[field] !== row[field]) index.delete(old[field]);
    }
    const meta = { ...old.meta, revision: old.meta.revision + 1, updated: Date.now() };
    this.rows.set(old.$loki, { ...row, meta });
    this.changed();
  }

  remove(row: Row | undefined): void {
    // A missing or unknown row is ignored and doesn't schedule a save.
    if (!row?.$loki || !this.rows.delete(row.$loki)) return;
    for (const [field, index] of this.keys) index.delete(row[field]);
    this.changed();
  }

  clear(): void {
    this.rows.clear();
    // The key fields stay in force, and `next` isn't reset, so numbers aren't used twice.
    for (const index of this.keys.values()) index.clear();
    this.changed();
  }

  toStored(): StoredCollection {
    return { keys: [...this.keys.keys()], rows: [...this.rows.values()] };
  }

  private index(row: Row): void {
    // All fields are checked before the first one is set, so a conflict in the second key doesn't
    // leave the first one half changed.
    const values = [...this.keys].filter(([field]) => row[field] !== undefined);
    for (const [field, index] of values) {
      const owner = index.get(row[field]);
      if (owner !== undefined && owner !== row.$loki) {
        throw new Error(`Two rows with the same ${field}`);
      }
    }
    for (const [field, index] of values) index.set(row[field], row.$loki as number);
  }
}
