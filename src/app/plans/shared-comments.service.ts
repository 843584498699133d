import { inject, Service } from '@angular/core';
import { BehaviorSubject, firstValueFrom, map, type Observable, type Subscription } from 'rxjs';
import { type Posted, PostOnceService } from '../account/post-once.service';
import { ApiService } from '../core/api.service';
import { escapeHtml } from '../core/compare';
import { readJson } from '../core/read-json';
import type { Person } from '../core/records/person';

/** A conversation about a plan between people who share it. */
export interface SharedItem {
  sharedItemId: number;
  commenters: { roleId: number; userAccount: Person }[];
  /** Oldest first. */
  comments: SharedItemComment[];
  unviewedCommentsCount: number;
}

export interface SharedItemComment {
  /** Role id of the author. */
  creatorId: number;
  user?: Person;
  comment: string;
  /** "31/12/2026 18:05:00.000" */
  commentDate: string;
  /** "31/12/2026 18:05" */
  commentDateShort: string;
}

export interface SharedCommentData {
  sharedComments: SharedItem[];
  /** Epoch seconds. */
  lastLooked: number;
}

type Value = SharedCommentData | undefined;
type Stream = BehaviorSubject<Value>;

/**
 * How long a plan's conversations stay fresh, in seconds. Until then they are not requested again.
 */
const MAX_AGE_S = 10;

const now = () => Date.now() / 1000;

/** Loads and changes the conversations about plans. */
@Service()
export class SharedCommentsService {
  private readonly api = inject(ApiService);
  private readonly once = inject(PostOnceService);
  private readonly sharedCommentData = new Map<number, Stream>();
  /**
   * Number of changes made here. A list that was requested before the latest change is out of date.
   */
  private changes = 0;

  /**
   * Emits undefined until the conversations have loaded. A later call may return another stream;
   * use the newest.
   */
  getSharedComments(sessionEntityId: number): Observable<SharedCommentData | undefined> {
    const id = Number(sessionEntityId);
    const known = this.sharedCommentData.get(id);
    if (known?.value && now() - known.value.lastLooked <= MAX_AGE_S) return known.asObservable();
    // Keep a stream that has subscribers, so that they get the update, too.
    const stream: Stream = known?.observed ? known : new BehaviorSubject<Value>(undefined);
    this.sharedCommentData.set(id, stream);
    this.getCommentsGetFresh(id);
    return stream.asObservable();
  }

  /** Loads the plan's conversations and emits them on its stream. */
  getCommentsGetFresh(sessionEntityId: number): Subscription {
    const id = Number(sessionEntityId);
    const { changes } = this;
    return this.read(id).subscribe({
      next: (sharedComments) => {
        if (changes !== this.changes) this.getCommentsGetFresh(id);
        else this.sharedCommentData.get(id)?.next({ sharedComments, lastLooked: now() });
      },
      error: () => undefined,
    });
  }

  /** Adds a comment to a conversation; rejects unless the server has stored it. */
  async addComment(
    sessionEntityId: number,
    { comments, sharedItemId }: SharedItem,
    roleId: number,
    comment: string,
  ): Promise<void> {
    const form = { forward: 'json', siId: sharedItemId, rId: roleId, comment };
    let posted: SharedItemComment | undefined;
    await this.once.postText({
      draftKey: `comment in conversation ${sharedItemId}`,
      markup: escapeHtml(comment),
      others: asPosted(comments),
      request: this.api.formPost('drills/AddComment.do', form),
      read: (reply) => !!(posted = readComment(reply)),
      look: async () => {
        const items = await firstValueFrom(this.read(sessionEntityId));
        const item = items.find((one) => one.sharedItemId === sharedItemId);
        return asPosted(item?.comments ?? []);
      },
    });
    const added = posted;
    if (!added) {
      this.getCommentsGetFresh(sessionEntityId);
      return;
    }
    const append = (item: SharedItem) => ({ comments: [...item.comments, added] });
    this.change(sessionEntityId, sharedItemId, append);
  }

  private read(sessionEntityId: number): Observable<SharedItem[]> {
    const query = { seId: sessionEntityId };
    return this.api
      .getKv<SharedItem[]>('drills/SharedItems.do', query, { quiet: true, isGood: Array.isArray })
      .pipe(map((items) => items.filter((item) => item?.comments)));
  }

  /** Marks a conversation as read. */
  setViewed(sessionEntityId: number, { sharedItemId }: SharedItem): void {
    this.api.formPost('drills/ViewedComments.do', { siId: sharedItemId }).subscribe({
      next: () => this.change(sessionEntityId, sharedItemId, () => ({ unviewedCommentsCount: 0 })),
      error: () => undefined,
    });
  }

  private change(
    sessionEntityId: number,
    sharedItemId: number,
    how: (item: SharedItem) => Partial<SharedItem>,
  ): void {
    this.changes++;
    const stream = this.sharedCommentData.get(Number(sessionEntityId));
    if (!stream?.value) return;
    const sharedComments = stream.value.sharedComments.map((item) =>
      item.sharedItemId === sharedItemId ? { ...item, ...how(item) } : item,
    );
    stream.next({ ...stream.value, sharedComments });
  }
}

/** The comments have no ids, so their position shows which are newer. */
const asPosted = (comments: readonly SharedItemComment[]): Posted[] =>
  comments.map(({ comment, user }, index) => ({
    id: index + 1,
    by: user?.userAccountId,
    markup: escapeHtml(comment),
  }));

function readComment(reply: string): SharedItemComment | undefined {
  const said = readJson<Partial<SharedItemComment> | null>(reply);
  return typeof said?.comment === 'string' ? (said as SharedItemComment) : undefined;
}
