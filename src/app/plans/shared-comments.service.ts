import { inject, Service } from '@angular/core';
import { BehaviorSubject, firstValueFrom, type Observable } from 'rxjs';
import { UserAccountService } from '../account/user-account.service';
import { ApiService } from '../core/api.service';
import { readJson } from '../core/read-json';
import type { Person } from '../core/records/person';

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
  private readonly sharedCommentData = new Map<number, Stream>();
  /** Changes made here; what was asked for before one of them no longer counts. */
  private changes = 0;

  constructor() {
    inject(UserAccountService).signingOut.subscribe(() => this.sharedCommentData.clear());
  }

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
    this.api.getKv<SharedItem[]>('drills/SharedItems.do', { seId: id }).subscribe({
      next: (sharedComments) => {
        if (!Array.isArray(sharedComments)) return;
        if (changes !== this.changes) this.getCommentsGetFresh(id);
        else this.sharedCommentData.get(id)?.next({ sharedComments, lastLooked: now() });
      },
      error: () => undefined,
    });
  }

  /** Adds to a conversation; fails unless the server has taken the comment. */
  async addComment(
    sessionEntityId: number,
    { sharedItemId }: SharedItem,
    roleId: number,
    comment: string,
  ): Promise<void> {
    const form = { forward: 'json', siId: sharedItemId, rId: roleId, comment };
    const reply = await firstValueFrom(this.api.formPost('drills/AddComment.do', form));
    const said = readComment(reply);
    if (!said) throw new Error('The server did not take the comment.');
    this.change(sessionEntityId, sharedItemId, (item) => ({
      comments: [...item.comments, said],
    }));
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

function readComment(reply: string): SharedItemComment | undefined {
  const said = readJson<Partial<SharedItemComment> | null>(reply);
  return typeof said?.comment === 'string' ? (said as SharedItemComment) : undefined;
}
