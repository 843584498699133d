/** A block with so many diagrams can't be printed. */
export class TooManyDiagrams extends Error {
  constructor(count: number) {
    super(`Maximum of three practices per row. Found: ${count}`);
  }
}

/** A plan whose rows run over too many pages. */
export class PracticesTooLarge extends Error {}
