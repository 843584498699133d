/**
 * A plan or any record inside it. Each kind has its own name for the id, such as
 * `sessionPracticeId`.
 */
// eslint-disable-next-line @typescript-eslint/no-explicit-any -- plans keep every field that the app sends
export type PlanRecord = Record<string, any>;
