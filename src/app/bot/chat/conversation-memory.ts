import { filter, firstValueFrom, of, timeout } from 'rxjs';
import type { UserAttributesService } from '../../account/user-attributes.service';
import type { StorageService } from '../../core/storage.service';
import type { ShownMessage } from './shown-message';

/** How long a question waits for the conversation that it belongs to; ms. */
const PATIENCE = 10_000;

/**
 * Where a person's conversation about one sport is kept: its id with their account, so that every device
 * goes on with it, and a copy of what was shown on this device.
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

  /** The conversation's id, empty before the first one; nothing when the server does not tell. */
  async readThread(patience = PATIENCE): Promise<string | undefined> {
    const answers = this.attributes.hasKvAttribute(this.attribute);
    if (!answers) return undefined;
    const answer = await firstValueFrom(
      answers.pipe(
        filter((found) => found !== undefined),
        timeout({ first: patience, with: () => of(undefined) }),
      ),
    );
    if (!answer) return undefined;
    const [record] = answer === 'none found' ? [] : answer;
    this.attributeId = record?.attributeId;
    this.threadId = record?.value === 'undefined' ? '' : record?.value;
    return this.threadId ?? '';
  }

  keepThread(threadId: string): void {
    if (threadId === this.threadId) return;
    this.threadId = threadId;
    this.attributes
      .setAttribute(this.attribute, threadId, this.attributeId)
      .pipe(filter((answer) => !!answer))
      .subscribe(({ attribute }) => (this.attributeId = attribute.attributeId));
  }

  async readMessages(): Promise<ShownMessage[]> {
    const kept = await this.storage.getItem<ShownMessage[]>(this.key);
    const ids = new Set<string>();
    return Array.isArray(kept) ? kept.filter(({ id }) => !ids.has(id) && ids.add(id)) : [];
  }

  keepMessages(messages: readonly ShownMessage[]): void {
    void this.storage.setItem(this.key, messages);
  }

  /** In place of the messages, which the server has. */
  keepRun(threadId: string, runId?: string): void {
    void this.storage.setItem(this.key, { threadId, runId });
  }

  async forgetMessages(): Promise<void> {
    await this.storage.removeItem(this.key);
  }
}
