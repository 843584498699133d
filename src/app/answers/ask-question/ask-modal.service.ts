import { inject, Service } from '@angular/core';
import { OverlayService } from '../../ui/modal/overlay.service';
import { UserAccountService } from '../../account/user-account.service';
import type { SportDefinition } from '../../core/sports/sport-definition';
import type { AnswerThread } from '../answer-thread';
import type { Attachment } from '../drafts';

/** What the modal for a new question starts with; with nothing it goes on with the open draft. */
export interface AskInputs {
  attachment?: Attachment | '' | null;
  hasAttachment?: boolean;
  /** False keeps the given attachment when a draft is open. */
  fromAnswers?: boolean;
  /** Asked on a drill's own page. */
  fromDrill?: boolean;
  currentSport?: Partial<SportDefinition>;
  /** Starting texts, URI-encoded. */
  answerTitle?: string;
  answerMessage?: string;
  /** What has been typed elsewhere by the time the modal is open; the title goes on from there. */
  typedTitle?: () => string;
}

@Service()
export class AskModalService {
  private readonly account = inject(UserAccountService);
  private readonly overlays = inject(OverlayService);

  /** Resolves when the modal has closed, with the thread when a question was posted. */
  async open(componentProps: AskInputs = {}): Promise<{ newQuestion: AnswerThread } | undefined> {
    // Pupils read the forum and write nothing, whatever address they followed.
    if (this.account.currentUser().user?.isStudentUser) return undefined;
    const { AskQuestionComponent } = await import('./ask-question.component');
    const { data } = await this.overlays.open<{ newQuestion: AnswerThread }>({
      id: 'askModal',
      component: AskQuestionComponent,
      componentProps,
    });
    return data;
  }
}
