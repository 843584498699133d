import { inject, Service } from '@angular/core';
import { firstValueFrom, map, type Observable, Subject } from 'rxjs';
import { UserAccountService } from '../account/user-account.service';
import { isOthers } from '../account/user-record';
import { AlertService } from '../core/alert.service';
import { ApiService } from '../core/api.service';
import type { Values } from '../core/http/query';
import { sendAndConfirm, failureMessage } from '../core/http/send-and-confirm';
import { LoadingOverlayService } from '../core/loading-overlay.service';
import { ToastService } from '../core/toast.service';
import { RecentPlansService } from '../planner/recent-plans.service';
import { htmlToText } from '../ui/texts';
import { FoldersService } from './folders.service';
import type { Movable } from './move-folder/movable';
import { cmpStringsWithNumbers } from './natural-order';
import {
  type FolderItem,
  type FolderMedia,
  type FolderPlan,
  isFolder,
  isPlan,
} from './session-folder';

/** Result of a deletion. If it is complete, callers close the page of the deleted item. */
export type Deletion = 'complete' | false;

/** Message and heading of the question before a deletion. */
type Question = [message: string, heading: string];
const LINK_ONLY: Question = [
  'This session was shared with you, deleting it will not delete your colleagues copy but will remove your link to it. Sure you want to remove?',
  'Delete File From Your Folders',
];

/** The server's replies when a record does not exist. */
const NOTHING = /^\s*("?error"?|\{\s*\}|null|)\s*$/;

/** Deletes plans and other items in folders, for all pages that offer this. */
@Service()
export class FolderUtilsService {
  private readonly api = inject(ApiService);
  private readonly account = inject(UserAccountService);
  private readonly alerts = inject(AlertService);
  private readonly overlay = inject(LoadingOverlayService);
  private readonly toasts = inject(ToastService);
  private readonly folders = inject(FoldersService);
  private readonly recentPlans = inject(RecentPlansService);

  readonly cmpStringsWithNumbers = cmpStringsWithNumbers;

  private readonly deleted = new Subject<FolderPlan>();
  /** Emits each plan that the user deletes, on whatever page. */
  readonly deletedPlans = this.deleted.asObservable();

  /** Asks the user, then deletes the item for everybody. */
  async deleteMedia(item: FolderMedia): Promise<Deletion> {
    if (!(await this.alerts.confirm(...this.questionFor(item)))) return false;
    const query = { cpId: item.customPracticeId, forward: 'ajax' };
    const isDone = await this.send('drills/DeleteCustomPractice.do', query, item);
    if (!isDone) return false;
    this.folders.pluckMedia(item);
    return 'complete';
  }

  /**
   * Asks the user, then deletes the plan. A plan received from a colleague is removed only from the
   * user's folders.
   */
  async deleteSession(plan: FolderPlan): Promise<Deletion> {
    const isReceived = !!plan.receivedFrom;
    const question = isReceived ? LINK_ONLY : this.questionFor(plan);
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

  private questionFor(item: FolderItem): Question {
    const message = isOthers(item, this.account.currentUser())
      ? `“${htmlToText(item.title) || 'Untitled'}” belongs to a colleague. It will be deleted for everybody who has it.`
      : 'Are you sure that you want to permanently delete this file?';
    return [message, 'Permanently Delete File'];
  }

  /**
   * Deletes an item and shows a message. If the server refuses, the item may already be deleted or
   * no longer shared with the user. The server doesn't say which, so the message only says that it
   * is no longer available.
   */
  async runDeletion(thing: Movable, request: Observable<string>, name: string): Promise<void> {
    const find = () => this.isGone(thing);
    // The server refuses a deletion with an empty reply.
    const deletion = request.pipe(map((reply) => reply.trim() || 'error'));
    const isDeleted = await sendAndConfirm(deletion, { read: () => true, find }).catch(
      async (error) => {
        if (!(await find().catch(() => false))) throw error;
        return false;
      },
    );
    if (isDeleted) void this.toasts.presentSuccess(`This ${name} has been deleted!`);
    else void this.toasts.presentToast(`This ${name} is no longer available to you.`);
  }

  /** Rejects if the server can't be reached. */
  private async isGone(thing: Movable): Promise<boolean> {
    const request = isFolder(thing)
      ? this.api.getKvText('drills/Docs/FindFolder.do', { sfId: thing.sessionFolderId })
      : isPlan(thing)
        ? this.api.getKvText('drills/JSON/Session.do', { seId: thing.sessionEntityId })
        : this.api.getKvText('drills/JSON/CustomPractice.do', { cpId: thing.customPracticeId });
    return NOTHING.test(await firstValueFrom(request));
  }

  /** Resolves to whether the item was deleted; shows a message if not. */
  private async send(path: string, query: Values, item: FolderItem): Promise<boolean> {
    try {
      const name = isPlan(item) && item.receivedFrom ? 'file link' : 'file';
      await this.runDeletion(item, this.api.getKvText(path, query), name);
      return true;
    } catch (error) {
      const refused = 'There was an error deleting this file';
      const message = failureMessage(error, refused, 'this file was deleted');
      await this.alerts.say(message, 'File Delete Failed');
      return false;
    }
  }
}
