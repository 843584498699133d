import { inject, Service } from '@angular/core';
import { firstValueFrom, map, type Observable, Subject } from 'rxjs';
import { AlertService } from '../core/alert.service';
import { ApiService } from '../core/api.service';
import { haveDone, wordsFor } from '../core/http/have-done';
import type { Values } from '../core/http/query';
import { LoadingOverlayService } from '../core/loading-overlay.service';
import { ToastService } from '../core/toast.service';
import { RecentPlansService } from '../planner/recent-plans.service';
import { FoldersService } from './folders.service';
import { cmpStringsWithNumbers } from './natural-order';
import type { Movable } from './move-folder/movable';
import {
  type FolderItem,
  type FolderMedia,
  type FolderPlan,
  isFolder,
  isPlan,
} from './session-folder';

/** What a deletion came to; callers close what showed the item when it is complete. */
export type Deletion = 'complete' | false;

/** What the user is asked, and under which heading. */
const FOR_GOOD: [string, string] = [
  'Are you sure that you want to permanently delete this file?',
  'Permanently Delete File',
];
const LINK_ONLY: [string, string] = [
  'This session was shared with you, deleting it will not delete your colleagues copy but will remove your link to it. Sure you want to remove?',
  'Delete File From Your Folders',
];

/** How the server says that there is no such record. */
const NOTHING = /^\s*("?error"?|\{\s*\}|null|)\s*$/;

/** What several screens do with the things in folders. */
@Service()
export class FolderUtilsService {
  private readonly api = inject(ApiService);
  private readonly alerts = inject(AlertService);
  private readonly overlay = inject(LoadingOverlayService);
  private readonly toasts = inject(ToastService);
  private readonly folders = inject(FoldersService);
  private readonly recentPlans = inject(RecentPlansService);

  readonly cmpStringsWithNumbers = cmpStringsWithNumbers;

  private readonly deleted = new Subject<FolderPlan>();
  /** Plans that the user has deleted, wherever that was. */
  readonly deletedPlans = this.deleted.asObservable();

  /** Asks first; then the item is gone for everybody. */
  async deleteMedia(item: FolderMedia): Promise<Deletion> {
    if (!(await this.alerts.confirm(...FOR_GOOD))) return false;
    const query = { cpId: item.customPracticeId, forward: 'ajax' };
    const isDone = await this.send('drills/DeleteCustomPractice.do', query, item);
    if (!isDone) return false;
    this.folders.pluckMedia(item);
    return 'complete';
  }

  /** Asks first; then an own plan is gone for everybody, a colleague's from the user's folders alone. */
  async deleteSession(plan: FolderPlan): Promise<Deletion> {
    const isReceived = !!plan.receivedFrom;
    const question = isReceived ? LINK_ONLY : FOR_GOOD;
    if (!(await this.alerts.confirm(...question))) return false;
    const path = isReceived ? 'drills/DeleteSession.do' : 'drills/MyStuff/DeleteSession.do';
    const query = { seId: plan.sessionEntityId, aId: plan.authorId };
    const isDone = await this.overlay.during(() => this.send(path, query, plan), {
      duration: 5000,
    });
    if (!isDone) return false;
    this.recentPlans.loadPlans();
    this.folders.pluckSession(plan);
    this.deleted.next(plan);
    return 'complete';
  }

  /**
   * Has the server delete a thing, and says so. One that was refused may be closed to the user by now, or
   * gone: the server tells neither from the other.
   */
  async haveDeleted(thing: Movable, request: Observable<string>, name: string): Promise<void> {
    const find = () => this.isGone(thing);
    // The server refuses a deletion with an empty text.
    const deletion = request.pipe(map((reply) => reply.trim() || 'error'));
    const isDeleted = await haveDone(deletion, { read: () => true, find }).catch(async (error) => {
      if (!(await find().catch(() => false))) throw error;
      return false;
    });
    if (isDeleted) void this.toasts.presentSuccess(`This ${name} has been deleted!`);
    else void this.toasts.presentToast(`This ${name} is no longer available to you.`);
  }

  /** Fails when the server can't be asked. */
  private async isGone(thing: Movable): Promise<boolean> {
    const request = isFolder(thing)
      ? this.api.getKvText('drills/Docs/FindFolder.do', { sfId: thing.sessionFolderId })
      : isPlan(thing)
        ? this.api.getKvText('drills/JSON/Session.do', { seId: thing.sessionEntityId })
        : this.api.getKvText('drills/JSON/CustomPractice.do', { cpId: thing.customPracticeId });
    return NOTHING.test(await firstValueFrom(request));
  }

  /** Whether the server did it; a failure or refusal is told to the user. */
  private async send(path: string, query: Values, item: FolderItem): Promise<boolean> {
    try {
      const name = isPlan(item) && item.receivedFrom ? 'file link' : 'file';
      await this.haveDeleted(item, this.api.getKvText(path, query), name);
      return true;
    } catch (error) {
      const refused = 'There was an error deleting this file';
      const message = wordsFor(error, refused, 'this file was deleted');
      await this.alerts.say(message, 'File Delete Failed');
      return false;
    }
  }
}
