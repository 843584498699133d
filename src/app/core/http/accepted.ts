import { holdsLostSession, saysNoRole } from './lost-session';

/**
 * Whether the server did what it was asked. A refusal, a login page and an empty reply all come with
 * an ordinary status, so whatever writes asks here before it says that something is saved.
 */
export function accepted<T extends object>(reply: T | null | undefined): reply is T;
export function accepted(reply: string | undefined): boolean;
export function accepted(reply: unknown): boolean {
  if (typeof reply !== 'string') return !!reply;
  const isRefusal =
    /^\s*((planner )?error|admin access is required)/i.test(reply) || saysNoRole(reply);
  return !/^\s*(null)?\s*$/.test(reply) && !isRefusal && !holdsLostSession(reply);
}

/** The same for forms whose reply says nothing: they may also answer with an empty one. */
export const unrefused = (reply: string | null): boolean => !reply?.trim() || accepted(reply);
