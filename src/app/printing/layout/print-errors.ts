/** Thrown when a note has too many diagrams to be printed. */
export class TooManyDiagrams extends Error {
  constructor(count: number) {
    super(`Maximum of three practices per row. Found: ${count}`);
  }
}

/** Thrown when the rows of a plan would need too many pages. */
export class PracticesTooLarge extends Error {}
