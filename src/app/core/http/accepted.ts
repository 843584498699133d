import { holdsLostSession, saysNoRole } from './lost-session';

/** An empty text or record: the server has nothing to say, or knows nobody who asks. */
const NOTHING = /^\s*(null|\{\s*\}|\[\s*\])?\s*$/;

type Fields = Record<PropertyKey, unknown>;

/**
 * Whether the server did what it was asked. A refusal, a login page and an empty reply or record all
 * come with an ordinary status, so whatever writes asks here before it says that something is saved.
 */
export function accepted<T extends object>(
  reply: T | null | undefined,
  /** The field by which the record is known, where the reply is what was made or saved. */
  id?: keyof T,
): reply is T;
export function accepted(reply: string | undefined): boolean;
export function accepted(reply: unknown, id?: PropertyKey): boolean {
  // Some actions answer with a bare "true".
  if (typeof reply === 'boolean') return reply;
  if (typeof reply !== 'string') {
    return !!reply && Object.keys(reply).length > 0 && (!id || !!(reply as Fields)[id]);
  }
  const isRefusal =
    /^\s*((planner )?error|admin access is required)/i.test(reply) || saysNoRole(reply);
  return !NOTHING.test(reply) && !isRefusal && !holdsLostSession(reply);
}

/** The same for forms whose reply says nothing: they may also answer with an empty one. */
export const unrefused = (reply: string | null): boolean => !reply?.trim() || accepted(reply);
