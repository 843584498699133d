import { filter, firstValueFrom, of, timeout } from 'rxjs';
import type { UserAttributesService } from '../../account/user-attributes.service';
import type { StorageService } from '../../core/storage.service';
import type { ShownMessage } from './shown-message';

/** How long a question waits until the id of its conversation is known, in ms. */
const TIMEOUT_MS = 10_000;

/**
 * Stores a user's conversation about one sport: its id in the account, so that every device can
 * continue it, and a copy of the messages on this device.
 */
export class ConversationMemory {
  private readonly attribute: string;
  private readonly key: string;
  private attributeId: number | undefined;
  private threadId: string | undefined;

  constructor(
    sportName: string,
    userAccountId: number | undefined,
    private readonly attributes: UserAttributesService,
    private readonly storage: StorageService,
  ) {
    this.attribute = `used${sportName}Bot`;
    this.key = `my${sportName}Bot${userAccountId}`;
  }

  /**
   * Resolves with the conversation's id; empty if there is none yet. Resolves to undefined if the
   * server doesn't answer and this device has stored no id either.
   */
  async readThread(timeoutMs = TIMEOUT_MS): Promise<string | undefined> {
    const answers = this.attributes.hasKvAttribute(this.attribute);
    if (!answers) return undefined;
    const answer = await firstValueFrom(
      answers.pipe(
        filter((found) => found !== undefined),
        timeout({ first: timeoutMs, with: () => of(undefined) }),
      ),
    );
    if (!answer) {
      // Go on with the conversation that this device knows.
      this.threadId ||= await this.storedThreadId();
      return this.threadId || undefined;
    }
    const [record] = answer === 'none found' ? [] : answer;
    this.attributeId = record?.attributeId;
    this.threadId = (record?.value !== 'undefined' && record?.value) || '';
    return this.threadId || this.storedThreadId();
  }

  /** Returns the id from this device, because saving it in the account may have failed. */
  private async storedThreadId(): Promise<string> {
    const stored = await this.storage.getItem<ShownMessage[] | { threadId?: string }>(this.key);
    if (!Array.isArray(stored)) return stored?.threadId ?? '';
    const ids = stored.map((message) => message.thread_id);
    return ids.filter((id) => id && id !== 'undefined').at(-1) ?? '';
  }

  /**
   * Stores the id in the account. An answer stores it again, because another device may have gone on
   * with another conversation.
   */
  keepThread(threadId: string, isAnswer: boolean): void {
    if (threadId === this.threadId && !isAnswer) return;
    const former = this.threadId;
    this.threadId = threadId;
    this.attributes.setAttribute(this.attribute, threadId, this.attributeId).subscribe((answer) => {
      if (answer) this.attributeId = answer.attribute?.attributeId;
      // If saving failed, try again after the next reply.
      else if (answer === false && this.threadId === threadId) this.threadId = former;
    });
  }

  async readMessages(): Promise<ShownMessage[]> {
    const kept = await this.storage.getItem<ShownMessage[]>(this.key);
    const ids = new Set<string>();
    return Array.isArray(kept) ? kept.filter(({ id }) => !ids.has(id) && ids.add(id)) : [];
  }

  keepMessages(messages: readonly ShownMessage[]): void {
    void this.storage.setItem(this.key, messages);
  }

  /** Replaces the stored messages by their ids, because the server has them. */
  keepRun(threadId: string, runId?: string): void {
    void this.storage.setItem(this.key, { threadId, runId });
  }

  async forgetMessages(): Promise<void> {
    await this.storage.removeItem(this.key);
  }
}
