/*
 * Chooses the translation key and parameters for notifications about conversations and contact
 * labels. The first matching case wins, and undefined means that the notification isn't a chat
 * one.
 */
import type { InteractionNotification } from './interaction-notification';

/** Translation key and parameters for the text of a chat notification. */
export interface ChatSentence {
  key: string;
  params: Record<string, unknown>;
}

export function chatSentence(not: InteractionNotification): ChatSentence | undefined {
  const { contactLabel, contentType, conversationTitle } = not;
  const users = not.interactionUsers ?? [];
  const fullName = users[0]?.userAccount.fullName;
  const did = not.interactionType.name;
  const key = (end: string) => `notifications.sentences.${end}`;
  if (contentType === 'Conversation' && (fullName || conversationTitle)) {
    // A conversation that has only a title still needs a sender for the sentence.
    const interactionUserFullName = fullName || 'Team Member';
    return { key: key(did), params: { objectName: conversationTitle, interactionUserFullName } };
  }
  if (did === 'fake' && not.unallocatedUsers) {
    return { key: key('fake.unallocated'), params: { count: users.length } };
  }
  if (contactLabel && users.length) {
    const { name: objectName, displayTeam } = contactLabel;
    const params = { objectName, interactionUserFullName: fullName, count: users.length };
    // For example, "shared" with `displayTeam` set gives "notifications.sentences.shared.team",
    // and without it "notifications.sentences.shared.group".
    return { key: key(`${did}.${displayTeam ? 'team' : 'group'}`), params };
  }
  return undefined;
}
