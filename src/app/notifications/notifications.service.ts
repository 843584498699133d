import { inject, Service, signal } from '@angular/core';
import {
  BehaviorSubject,
  catchError,
  EMPTY,
  firstValueFrom,
  mergeMap,
  type Observable,
  Subject,
} from 'rxjs';
import { UserAccountService } from '../account/user-account.service';
import { firstSignedInUser } from '../account/user-record';
import { ApiService } from '../core/api.service';
import { isNativeApp } from '../core/device/platform';
import { readLenient } from '../core/lenient-reader';
import {
  type InteractionNotification,
  isUnread,
  notificationsIn,
  type UnviewedReply,
} from '../item/notification/interaction-notification';
import { AnnouncementsService } from './announcements.service';

const INTERVAL = 120_000;

/**
 * How many notifications are reported as read at once. Each needs a request of its own, and more
 * could hold up what the user does next.
 */
const AT_ONCE = 2;

/** Holds the user's notifications, and requests new ones two minutes after each reply. */
@Service()
export class NotificationsService {
  private readonly api = inject(ApiService);
  private readonly account = inject(UserAccountService);
  private readonly announcements = inject(AnnouncementsService);
  private readonly notifications = new BehaviorSubject<InteractionNotification[] | undefined>(
    undefined,
  );
  /** Number of read notifications that were loaded so far. */
  private offset = 0;
  private pollPending = false;
  private readonly failed = signal(false);
  /** Whether the last request for new notifications failed. */
  readonly hasFailed = this.failed.asReadonly();
  /** A page may ask for notifications before the user is known. */
  private wanted = false;
  private timer: ReturnType<typeof setTimeout> | undefined;
  /** Number of the last request for new notifications. Replies to earlier ones are ignored. */
  private latest = 0;
  private owner: number | undefined;
  private clientAddress = '';
  /** Ids of notifications that the user has just read. */
  private readonly read = new Subject<number>();
  /** Time of the latest interaction in each notification that was read here, by id. */
  private readonly readHere = new Map<number, string>();

  constructor() {
    if (!isNativeApp()) void this.getIP();
    this.read.pipe(mergeMap((id) => this.reportRead(id), AT_ONCE)).subscribe();
    // Some replies have the id as text.
    this.account.loggedInUser.pipe(firstSignedInUser()).subscribe(({ user }) => {
      this.owner = Number(user?.userAccountId);
      if (this.wanted) void this.loadUnreadNotifications();
    });
  }

  getNotifications(): Observable<InteractionNotification[] | undefined> {
    this.wanted = true;
    if (!this.notifications.value && !this.pollPending) void this.loadUnreadNotifications();
    return this.notifications.asObservable();
  }

  async loadUnreadNotifications(): Promise<void> {
    const { owner } = this;
    this.pollPending = !!owner;
    this.failed.set(false);
    if (!owner) return;
    const request = ++this.latest;
    const reply = await this.askForUnread(owner);
    if (request !== this.latest) return;
    clearTimeout(this.timer);
    this.timer = setTimeout(() => void this.loadUnreadNotifications(), INTERVAL);
    this.pollPending = !!reply;
    const unread = notificationsIn(reply);
    this.failed.set(!unread);
    // A reply without a list says nothing about new notifications.
    if (unread && (reply?.notifications || !this.notifications.value)) this.putFirst(unread);
    if (reply) this.announce(reply);
  }

  /** Resolves with undefined if the request fails. */
  private async askForUnread(owner: number): Promise<UnviewedReply | undefined> {
    const path = 'drills/Interactions/UnviewedNotifications.do';
    try {
      const text = await firstValueFrom(this.api.getKvText(path, { uaId: owner }, { quiet: true }));
      return readLenient(text.trim()) as UnviewedReply;
    } catch {
      return undefined;
    }
  }

  /**
   * Puts the unread notifications before those already in the list, which the user may be reading.
   * Whatever the server no longer sends was read, maybe on another device.
   */
  private putFirst(sent: InteractionNotification[]): void {
    // On a weak connection, the server may not know yet what was read here.
    const isRead = (one: InteractionNotification) =>
      this.readHere.get(one.interactionNotificationId) === `${one.lastInteractionMillis}`;
    for (const one of sent.filter(isRead)) this.read.next(one.interactionNotificationId);
    const unread = sent.filter((one) => !isRead(one));
    const ids = new Set(unread.map((one) => one.interactionNotificationId));
    const current = this.notifications.value ?? [];
    const read = current.filter((one) => !ids.has(one.interactionNotificationId));
    for (const one of read) if (isUnread(one)) one.viewedMillis = String(Date.now());
    this.notifications.next([...unread, ...read]);
  }

  private announce({
    restartWarning,
    majorRestart,
    lockOutUsers,
    lockOutIPs,
  }: UnviewedReply): void {
    if (restartWarning != null) this.warnOfRestart(restartWarning, majorRestart);
    const { user } = this.account.currentUser();
    const isLockedOut =
      lockOutUsers?.includes(user?.userName ?? '') || lockOutIPs?.includes(this.clientAddress);
    if (isLockedOut) this.showLockOutUser();
  }

  warnOfRestart(time: string, duration?: string): void {
    void this.announcements.warnOfRestart(time, duration);
  }

  showLockOutUser(): void {
    void this.announcements.showLockOut();
  }

  /**
   * Appends the next page of read notifications. Resolves with their number; rejects if the request
   * fails.
   */
  async getOldData(userAccountId: number, notAutoLoad = false): Promise<number> {
    const params = { uaId: userAccountId, offSet: this.offset };
    const request = this.api.getKvText('drills/Interactions/LoadViewedNotfications.do', params, {
      ttl: 0,
    });
    const reply = readLenient((await firstValueFrom(request)).trim()) as UnviewedReply;
    const page = notificationsIn(reply);
    if (!page) throw new Error('The reply holds no notifications.');
    const current = this.notifications.value ?? [];
    const known = new Set(current.map((one) => one.interactionNotificationId));
    // Notifications that were just read are already in the list.
    const older = page.filter((one) => !known.has(one.interactionNotificationId));
    this.notifications.next([...current, ...older]);
    if (notAutoLoad) return page.length;
    this.offset += page.length;
    // After "Mark all as read", whole pages may be in the list already.
    return page.length && !older.length ? this.getOldData(userAccountId) : page.length;
  }

  setViewed({ interactionNotificationId: id }: InteractionNotification): void {
    const list = this.notifications.value ?? [];
    const viewed = list.find((one) => one.interactionNotificationId === id);
    if (!viewed || !isUnread(viewed)) return;
    viewed.viewedMillis = String(Date.now());
    this.readHere.set(id, `${viewed.lastInteractionMillis}`);
    this.read.next(id);
    this.notifications.next([...list]);
  }

  private reportRead(id: number): Observable<string> {
    const query = { 'inIds[0]': id };
    return this.api
      .getKvText('drills/Interactions/SetViewed.do', query, { quiet: true })
      .pipe(catchError(() => EMPTY));
  }

  private async getIP(): Promise<void> {
    try {
      const request = this.api.getKvText('/corvane/data/ipAddress.jsp', {});
      this.clientAddress = JSON.parse((await firstValueFrom(request)).trim()).ip ?? '';
    } catch {
      this.clientAddress = '';
    }
  }
}
