/** A record of a plan's tree; its id stands under a name of its own kind. */
// eslint-disable-next-line @typescript-eslint/no-explicit-any -- plans keep every field that the app sends
export type PlanRecord = Record<string, any>;
