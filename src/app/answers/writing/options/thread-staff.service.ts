import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { AlertService } from '../../../core/alert.service';
import { ApiService } from '../../../core/api.service';
import type { Values } from '../../../core/http/query';
import {
  sendAndConfirm,
  ChangeFailedError,
  failureMessage,
} from '../../../core/http/send-and-confirm';
import { LoadingOverlayService } from '../../../core/loading-overlay.service';
import { SportDefinitionsService } from '../../../core/sports/sport-definitions.service';
import { ToastService } from '../../../core/toast.service';
import { OverlayService } from '../../../ui/modal/overlay.service';
import { type AnswerThread, type ForumMessage, isLive } from '../../answer-thread';
import { AnswersHomeService } from '../../lists/answers-home.service';
import { ForumPostsService } from '../forum-posts.service';
import { PublicPageService } from '../public-page.service';
import { namesOf } from '../thread-names';
import type { ThreadChoice } from './answers-options.component';
import { kindOf, recordsOf, type ThreadItem } from './thread-item';

/**
 * What the thread's page must do after the menu: show its changed records, load the thread again,
 * or say that the question was deleted.
 */
export type AfterOptions = 'changed' | 'reload' | 'deleted' | undefined;

/** Staff's actions on threads. The server checks the user's rights again. */
@Service()
export class ThreadStaffService {
  private readonly alerts = inject(AlertService);
  private readonly api = inject(ApiService);
  private readonly lists = inject(AnswersHomeService);
  private readonly loading = inject(LoadingOverlayService);
  private readonly overlays = inject(OverlayService);
  private readonly posts = inject(ForumPostsService);
  private readonly page = inject(PublicPageService);
  private readonly sports = inject(SportDefinitionsService);
  private readonly toasts = inject(ToastService);

  async act(
    choice: Exclude<ThreadChoice, 'share' | 'report'>,
    item: ThreadItem,
  ): Promise<AfterOptions> {
    switch (choice) {
      case 'republishPublic':
        this.page.render(item.thread);
        return undefined;
      case 'republish':
        return this.republish(item.thread);
      case 'republishAll':
        return this.republishLists(item.thread);
      case 'clearFlags':
        return this.clearFlags(item);
      case 'edit':
        return edit(item);
      case 'changeSportCategory':
        return this.move(item.thread);
      default:
        return this.delete(item);
    }
  }

  private async republish({ threadId }: AnswerThread): Promise<AfterOptions> {
    const query = { tId: threadId, forward: 'ajax' };
    const isDone = await this.loading.during(() => this.ask('drills/RepublishThread.do', query));
    return isDone ? 'reload' : undefined;
  }

  private async republishLists({ sportName = '' }: AnswerThread): Promise<AfterOptions> {
    const scId = this.sports.getSportCodeId(sportName);
    if (!scId) return undefined;
    const query = { scId, fsp: true };
    await this.loading.during(() => this.ask('adminapp/Answers/UpdateThreadLists.do', query));
    this.lists.refresh();
    return undefined;
  }

  private async clearFlags(item: ThreadItem): Promise<AfterOptions> {
    const { thread, message, comment } = item;
    const { forumMessageId: messageId } = message ?? thread.question ?? {};
    const query = comment
      ? { commentId: comment.commentId }
      : { threadId: thread.threadId, messageId };
    if (!(await this.ask('drills/ClearReportFlags.do', query))) return undefined;
    const cleared = kindOf(item) === 'Question' ? false : '';
    const flags = { flaggedAdvertisement: cleared, flaggedInappropriate: cleared };
    for (const one of recordsOf(item)) Object.assign(one, flags);
    return 'changed';
  }

  private async delete(item: ThreadItem): Promise<AfterOptions> {
    const kind = kindOf(item);
    const question = `Are you sure you want to delete this ${kind}?\n\nOnly admin have this button`;
    if (!(await this.alerts.confirm(question, `Delete ${kind}?`, 'Delete'))) return undefined;
    const request = this.api.getKvText(...deletionOf(item));
    try {
      await this.loading.during(() => sendAndConfirm(request, { find: () => this.isGone(item) }));
    } catch (error) {
      if (error instanceof ChangeFailedError && error.reply.includes('Admin access is required')) {
        return undefined;
      }
      const errorMessage = `There was an error whilst attempting to delete this ${kind}.\n\nPlease refresh and try again.`;
      const message = failureMessage(error, errorMessage, `this ${kind} was deleted`);
      await this.alerts.say(message, undefined, 'Ok');
      return undefined;
    }
    this.page.render(item.thread);
    if (kind !== 'Comment') this.lists.refresh();
    if (kind === 'Answer') {
      await this.alerts.say(`The ${kind} has been deleted.`, undefined, 'Ok');
    }
    return kind === 'Question' ? 'deleted' : 'reload';
  }

  private isGone({ thread, message, comment }: ThreadItem): Promise<boolean> {
    const exists = (one?: ForumMessage) =>
      comment
        ? !!one?.comments?.some((root) =>
            [root, ...(root.replies ?? [])].some(
              (each) => each.commentId === comment.commentId && isLive(each),
            ),
          )
        : !message || one?.forumMessageId === message.forumMessageId;
    return this.posts.read(thread.threadId).then(
      ({ messages = [], question }) => ![question, ...messages].some(exists),
      (error) => error.status === 404 || Promise.reject(error),
    );
  }

  private async move(thread: AnswerThread): Promise<AfterOptions> {
    const { categoryName, sportName, threadId } = thread;
    const path = 'drills/AnswersForum/LoadCategories.do';
    const query = { tId: threadId };
    const request = this.api.getKv<object[]>(path, query, { isGood: Array.isArray });
    const read = await firstValueFrom(request).catch(() => null);
    const sportCategoryLanguages = read?.filter(
      (category) => category && 'sportLanguage' in category && category.sportLanguage,
    );
    if (!sportCategoryLanguages) {
      void this.toasts.presentToast('Please try again.', 'Error loading categories');
      return undefined;
    }
    const { ChangeSportCategoryComponent } = await import('./change-sport-category.component');
    await this.overlays.open({
      component: ChangeSportCategoryComponent,
      componentProps: { threadId, sportCategoryLanguages, categoryName, sportName },
    });
    this.lists.refresh();
    return 'reload';
  }

  private ask(path: string, query: Values): Promise<boolean> {
    return sendAndConfirm(this.api.getKvText(path, query)).catch(() => false);
  }
}

/** Shows the editor in place of the text. */
function edit({ thread, message }: ThreadItem): AfterOptions {
  const target = message ?? thread.question;
  if (!target) return undefined;
  target.editing = true;
  return 'changed';
}

function deletionOf({ thread, message, comment }: ThreadItem): [path: string, query: Values] {
  if (comment) return ['drills/DeleteComment.do', { commentId: comment.commentId }];
  if (!message) {
    return ['drills/DeleteThread.do', { threadId: thread.threadId, forward: 'ajax' }];
  }
  return ['drills/DeleteAnswer.do', { messageId: message.forumMessageId, ...namesOf(thread) }];
}
