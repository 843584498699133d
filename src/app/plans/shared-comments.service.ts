import { inject, Service } from '@angular/core';
import { BehaviorSubject, type Observable } from 'rxjs';
import { UserAccountService } from '../account/user-account.service';
import { ApiService } from '../core/api.service';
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

type Stream = BehaviorSubject<SharedCommentData | undefined>;

/** For so many seconds the conversations of a plan are not asked for again. */
const FRESH = 10;

const now = () => Date.now() / 1000;

/** The conversations about each plan, as the server last told them. */
@Service()
export class SharedCommentsService {
  private readonly api = inject(ApiService);
  private readonly sharedCommentData = new Map<number, Stream>();
  /** What the recent plans were last found to hold. */
  private readonly listed = new BehaviorSubject<SharedItem[] | undefined>(undefined);
  readonly sharedComments = this.listed.asObservable();

  constructor() {
    inject(UserAccountService).signingOut.subscribe(() => {
      this.sharedCommentData.clear();
      this.listed.next(undefined);
    });
  }

  /** Nothing until they are there. A later call may give another stream: follow the newest. */
  getSharedComments(sessionEntityId: number): Observable<SharedCommentData | undefined> {
    const id = Number(sessionEntityId);
    const known = this.sharedCommentData.get(id);
    if (known?.value && now() - known.value.lastLooked <= FRESH) return known.asObservable();
    const fresh: Stream = new BehaviorSubject<SharedCommentData | undefined>(undefined);
    this.sharedCommentData.set(id, fresh);
    this.getCommentsGetFresh(id);
    return fresh.asObservable();
  }

  /** Brings the plan's stream what the server has now. */
  getCommentsGetFresh(sessionEntityId: number): void {
    const id = Number(sessionEntityId);
    this.api.getKv<SharedItem[]>('drills/SharedItems.do', `seId=${id}&dec=none`).subscribe({
      next: (sharedComments) => {
        if (!Array.isArray(sharedComments)) return;
        this.sharedCommentData.get(id)?.next({ sharedComments, lastLooked: now() });
      },
      error: () => undefined,
    });
  }

  updateSharedComments(list: SharedItem[]): void {
    this.listed.next(list);
  }
}
