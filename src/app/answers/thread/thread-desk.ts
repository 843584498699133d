import { computed, inject, Injectable, signal } from '@angular/core';
import { injectUser } from '../../account/signed-in';
import type { ForumMessage } from '../answer-thread';
import { ThreadReader } from './thread-reader';

/** What the parts of a thread's page share: who reads, what is open, and what follows from a deed. */
@Injectable()
export class ThreadDesk {
  private readonly reader = inject(ThreadReader);
  private readonly account = injectUser();

  readonly thread = this.reader.thread;
  readonly content = this.reader.content;
  private readonly userId = computed(() => Number(this.account().user?.userAccountId));
  /** Pupils read, and take no part. */
  readonly takesPart = computed(() => !!this.userId() && !this.account().user?.isStudentUser);
  readonly isAsker = computed(() => {
    const { creatorId, userAccount } = this.thread()?.question ?? {};
    return [creatorId, userAccount?.userAccountId].some((id) => Number(id) === this.userId());
  });
  /** The comment under which a reply is being written. */
  readonly replyTo = signal<number | undefined>(undefined);
  readonly isDeleted = signal(false);

  /** Whether whoever asked also wrote this. */
  isByAsker({ creatorId }: ForumMessage): boolean {
    return creatorId === this.thread()?.question?.creatorId;
  }

  posted(): void {
    this.replyTo.set(undefined);
    void this.reader.readAgain();
  }
}
