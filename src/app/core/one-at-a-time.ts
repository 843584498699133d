/**
 * Makes a deed that takes long happen once, however often its button is pressed meanwhile: each press
 * gets the outcome of the first one. `subject` tells by the first argument which deeds may run side by side.
 */
export function oneAtATime<Args extends unknown[], Result>(
  deed: (...args: Args) => Promise<Result>,
  subject: (first: Args[0]) => unknown = () => undefined,
): (...args: Args) => Promise<Result> {
  const running = new Map<unknown, Promise<Result>>();
  return (...args) => {
    const key = subject(args[0]);
    const outcome = running.get(key) ?? deed(...args).finally(() => running.delete(key));
    running.set(key, outcome);
    return outcome;
  };
}
