/**
 * Makes a slow action run only once, however often its button is pressed meanwhile: each press gets
 * the result of the first. Actions whose first argument has another `subject` may run at the same
 * time.
 */
export function shareRunningCall<Args extends unknown[], Result>(
  action: (...args: Args) => Promise<Result>,
  subject: (first: Args[0]) => unknown = () => undefined,
): (...args: Args) => Promise<Result> {
  const running = new Map<unknown, Promise<Result>>();
  return (...args) => {
    const key = subject(args[0]);
    const outcome = running.get(key) ?? action(...args).finally(() => running.delete(key));
    running.set(key, outcome);
    return outcome;
  };
}
