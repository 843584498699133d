import { inject, Service } from '@angular/core';
import { catchError, EMPTY, finalize, mergeMap, type Observable, Subject, tap } from 'rxjs';
import { UserAccountService } from '../account/user-account.service';
import { ownerOf } from '../account/user-record';
import { ApiService } from '../core/api.service';
import { lastWords } from '../core/last-words';
import type { InteractionNotification } from '../item/notification/interaction-notification';

/** Number of requests at once. More could hold up what the user does next. */
const AT_ONCE = 2;

/**
 * Tells the server which notifications were read. Each needs a request of its own, so the device
 * remembers them until the server knows, even if the page closes meanwhile.
 */
@Service()
export class ReadMarksService {
  private readonly api = inject(ApiService);
  private readonly account = inject(UserAccountService);
  private readonly queue = new Subject<string>();
  private readonly queued = new Set<string>();

  constructor() {
    this.queue.pipe(mergeMap((id) => this.send(id), AT_ONCE)).subscribe();
  }

  /** The pupils of a class have read different notifications. */
  private owner(): string {
    return `read notifications of ${ownerOf(this.account.currentUser())}`;
  }

  add({ interactionNotificationId, lastInteractionMillis = '' }: InteractionNotification): void {
    const id = String(interactionNotificationId);
    lastWords.write(this.owner(), id, String(lastInteractionMillis));
    this.enqueue(id);
  }

  /**
   * Marks read notifications in a list from the server, which may not know it yet. If the server has
   * added news to one since, that one is unread again.
   */
  apply(list: InteractionNotification[]): void {
    const owner = this.owner();
    for (const one of list) {
      const id = String(one.interactionNotificationId);
      const mark = lastWords.read(owner, id);
      if (mark?.text && Number(one.lastInteractionMillis) > Number(mark.text))
        lastWords.forget(owner, id);
      else if (mark) one.viewedMillis = String(Date.now());
    }
    for (const { place } of lastWords.all(owner)) this.enqueue(place);
  }

  private enqueue(id: string): void {
    if (this.queued.has(id)) return;
    this.queued.add(id);
    this.queue.next(id);
  }

  private send(id: string): Observable<unknown> {
    const owner = this.owner();
    const request = this.api.getKvText(
      'drills/Interactions/SetViewed.do',
      { 'inIds[0]': id },
      { quiet: true },
    );
    return request.pipe(
      tap(() => lastWords.forget(owner, id)),
      // It is sent again with the next list.
      catchError(() => EMPTY),
      finalize(() => this.queued.delete(id)),
    );
  }
}
