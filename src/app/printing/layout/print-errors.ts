/** Thrown when a note has too many diagrams to be printed. */
export class TooManyDiagrams extends Error {
  constructor(count: number) {
    super(`A text block can print three diagrams; one has ${count}. Move some to another block.`);
  }
}

/** Thrown when the rows of a plan would need too many pages. */
export class PracticesTooLarge extends Error {}
