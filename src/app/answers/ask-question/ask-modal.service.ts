import { inject, Service } from '@angular/core';
import { UserAccountService } from '../../account/user-account.service';
import type { SportDefinition } from '../../core/sports/sport-definition';
import { OverlayService } from '../../ui/modal/overlay.service';
import type { AnswerThread } from '../answer-thread';
import type { Attachment } from '../drafts';

/** Initial values of the form for a new question. Without any, it continues the open draft. */
export interface AskInputs {
  attachment?: Attachment | '' | null;
  hasAttachment?: boolean;
  /** False keeps the given attachment even if a draft is open. */
  fromAnswers?: boolean;
  /** Whether the form was opened on a drill's page. */
  fromDrill?: boolean;
  currentSport?: Partial<SportDefinition>;
  /** Initial texts, URI-encoded. */
  answerTitle?: string;
  answerMessage?: string;
  /**
   * Returns what was typed in the field that opened the form, which may be more than `answerTitle`
   * by now.
   */
  typedTitle?: () => string;
}

@Service()
export class AskModalService {
  private readonly account = inject(UserAccountService);
  private readonly overlays = inject(OverlayService);

  /** Resolves when the modal has closed, with the new thread if a question was posted. */
  async open(componentProps: AskInputs = {}): Promise<{ newQuestion: AnswerThread } | undefined> {
    // Pupils can only read the forum, even if they follow a link to this form.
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
