import { inject, Service } from '@angular/core';
import { BehaviorSubject, firstValueFrom, map, type Observable } from 'rxjs';
import { type Posted, PostOnceService } from '../account/post-once.service';
import { ApiService } from '../core/api.service';
import { readJson } from '../core/read-json';
import type { Person } from '../core/records/person';
import { asMarkup } from '../core/same-words';

/** A conversation about a plan, among the people with whom it was shared. */
export interface SharedItem {
  sharedItemId: number;
  commenters: { roleId: number; userAccount: Person }[];
  /** The earliest first. */
  comments: SharedItemComment[];
  unviewedCommentsCount: number;
}

export interface SharedItemComment {
  /** The author's role. */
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

/** For so many seconds the conversations of a plan are not asked for again. */
const FRESH = 10;

const now = () => Date.now() / 1000;

/** The conversations about each plan, as the server last told them. */
@Service()
export class SharedCommentsService {
  private readonly api = inject(ApiService);
  private readonly once = inject(PostOnceService);
  private readonly sharedCommentData = new Map<number, Stream>();
  /** Changes made here; what was asked for before one of them no longer counts. */
  private changes = 0;

  /** Nothing until they are there. A later call may give another stream: follow the newest. */
  getSharedComments(sessionEntityId: number): Observable<SharedCommentData | undefined> {
    const id = Number(sessionEntityId);
    const known = this.sharedCommentData.get(id);
    if (known?.value && now() - known.value.lastLooked <= FRESH) return known.asObservable();
    // Whoever still follows the old stream goes on to hear of news.
    const stream: Stream = known?.observed ? known : new BehaviorSubject<Value>(undefined);
    this.sharedCommentData.set(id, stream);
    this.getCommentsGetFresh(id);
    return stream.asObservable();
  }

  /** Brings the plan's stream what the server has now. */
  getCommentsGetFresh(sessionEntityId: number): void {
    const id = Number(sessionEntityId);
    const { changes } = this;
    this.read(id).subscribe({
      next: (sharedComments) => {
        if (changes !== this.changes) this.getCommentsGetFresh(id);
        else this.sharedCommentData.get(id)?.next({ sharedComments, lastLooked: now() });
      },
      error: () => undefined,
    });
  }

  /** Adds to a conversation; fails unless the server has the comment. */
  async addComment(
    sessionEntityId: number,
    { comments, sharedItemId }: SharedItem,
    roleId: number,
    comment: string,
  ): Promise<void> {
    const form = { forward: 'json', siId: sharedItemId, rId: roleId, comment };
    let said: SharedItemComment | undefined;
    await this.once.postText({
      place: `comment in conversation ${sharedItemId}`,
      markup: asMarkup(comment),
      others: asPosted(comments),
      request: this.api.formPost('drills/AddComment.do', form),
      read: (reply) => !!(said = readComment(reply)),
      look: async () => {
        const items = await firstValueFrom(this.read(sessionEntityId));
        const item = items.find((one) => one.sharedItemId === sharedItemId);
        return asPosted(item?.comments ?? []);
      },
    });
    const added = said;
    if (!added) this.getCommentsGetFresh(sessionEntityId);
    else this.change(sessionEntityId, sharedItemId, (item) => ({ comments: [...item.comments, added] })); // prettier-ignore
  }

  private read(sessionEntityId: number): Observable<SharedItem[]> {
    const query = { seId: sessionEntityId };
    return this.api
      .getKv<SharedItem[]>('drills/SharedItems.do', query, { isGood: Array.isArray })
      .pipe(map((items) => items.filter((item) => item?.comments)));
  }

  /** The user has seen a conversation. */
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

/** They have no ids: their place in the conversation tells the newer ones. */
const asPosted = (comments: readonly SharedItemComment[]): Posted[] =>
  comments.map(({ comment, user }, index) => ({
    id: index + 1,
    by: user?.userAccountId,
    markup: asMarkup(comment),
  }));

function readComment(reply: string): SharedItemComment | undefined {
  const said = readJson<Partial<SharedItemComment> | null>(reply);
  return typeof said?.comment === 'string' ? (said as SharedItemComment) : undefined;
}
