import type { HttpErrorResponse } from '@angular/common/http';
import { inject, Service, signal } from '@angular/core';
import {
  catchError,
  combineLatest,
  defer,
  distinctUntilChanged,
  filter,
  map,
  merge,
  type Observable,
  of,
  scan,
  startWith,
  Subject,
  switchMap,
  tap,
  toArray,
} from 'rxjs';
import { UserAccountService } from '../account/user-account.service';
import type { AnswerThread } from '../answers/answer-thread';
import { ApiService } from '../core/api.service';
import { SETTINGS } from '../core/settings';
import type { Sport } from '../core/sports/sport-definition';

/** Loads the threads that the user watches. The one that was watched last comes first. */
@Service()
export class WatchedAnswersService {
  private readonly api = inject(ApiService);
  private readonly account = inject(UserAccountService);
  private readonly settings = inject(SETTINGS);
  private readonly looks = new Subject<void>();
  /** The last version of each thread, for when the server doesn't answer. */
  private readonly known = new Map<number, AnswerThread>();
  private readonly failed = signal(false);
  /** Whether the list lacks a thread that could never be loaded. */
  readonly hasFailed = this.failed.asReadonly();
  private readonly loading = signal(false);
  /** Whether threads are missing from the list because they are still being loaded. */
  readonly isLoading = this.loading.asReadonly();

  /**
   * Watched threads of the current sport and of the help centre. They are loaded again when the
   * sport or the watched threads change.
   */
  readonly threads: Observable<AnswerThread[]> = defer(() => {
    let last: number | undefined;
    const watched = this.account.loggedInUser.pipe(
      map(({ watchedThreads = [] }) => [...watchedThreads].reverse()),
      distinctUntilChanged((a, b) => JSON.stringify(a) === JSON.stringify(b)),
    );
    const sport = this.account.sportService.currentSport.pipe(
      filter(({ sportCodeId }) => !!sportCodeId),
    );
    return combineLatest([watched, sport, this.looks.pipe(startWith(undefined))]).pipe(
      switchMap(([ids, sport]) => {
        this.failed.set(false);
        const replies = merge(...ids.map((id) => this.read(id, sport))).pipe(
          tap({ complete: () => this.loading.set(false) }),
        );
        const isSame = sport.sportCodeId === last;
        last = sport.sportCodeId;
        const inOrder = (list: AnswerThread[]) =>
          ids.flatMap((id) => list.find(({ threadId }) => Number(threadId) === Number(id)) ?? []);
        // For the same sport, keep the displayed list until all threads are loaded again.
        if (isSame) return replies.pipe(toArray(), map(inOrder));
        this.loading.set(true);
        const add = (list: AnswerThread[], thread: AnswerThread) => inOrder([...list, thread]);
        return replies.pipe(scan(add, []), startWith([]));
      }),
    );
  });

  /** Loads the threads again, because they may have been answered, renamed or deleted. */
  refresh(): void {
    this.looks.next();
  }

  private read(tId: number, { sportName }: Sport): Observable<AnswerThread> {
    const address = `${this.settings.productionServer}/drills/OpenQuestion.do`;
    return this.api.getKv<AnswerThread | undefined>(address, { tId }).pipe(
      catchError(({ status }: HttpErrorResponse) => {
        const isGone = status === 404;
        if (!isGone && !this.known.has(tId)) this.failed.set(true);
        return of(isGone ? undefined : this.known.get(tId));
      }),
      filter((thread) => !!thread?.threadId),
      map((thread) => thread as AnswerThread),
      tap((thread) => this.known.set(tId, thread)),
      filter((thread) => thread.sportName === sportName || thread.sportName === 'Support'),
    );
  }
}
