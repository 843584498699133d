import { inject, Service } from '@angular/core';
import { asapScheduler, first, firstValueFrom, observeOn } from 'rxjs';
import { PostOnceService } from '../account/post-once.service';
import { UserAccountService } from '../account/user-account.service';
import { AnalyticsService } from '../core/analytics.service';
import { ApiService } from '../core/api.service';
import { recordWith, wordsFor } from '../core/http/send-and-confirm';
import { asMarkup, sameWords } from '../core/same-words';
import { SETTINGS } from '../core/settings';
import type { SportDefinition } from '../core/sports/sport-definition';
import type { AnswerThread } from './answer-thread';
import { attachedIds, type Attachment, type QuestionDraft } from './drafts';
import { KeptDraft } from './kept-draft';

interface AnswerCategories {
  sports: Record<string, [name: string, index: number][]>;
}

const NOT_SAVED = 'Error saving question!';
const EXCHANGE = { langCode: 'en', langId: 1000, forward: 'ajax' };

/** Posts a question, and holds its draft while the user looks for something to attach. */
@Service()
export class AskQuestionService {
  private readonly api = inject(ApiService);
  private readonly forum = `${inject(SETTINGS).productionServer}/drills`;
  private readonly once = inject(PostOnceService);
  private readonly analytics = inject(AnalyticsService);
  private readonly account = inject(UserAccountService);
  private readonly draft = new KeptDraft<QuestionDraft>('question draft');
  /** `{}` while no draft is open. */
  readonly questionDraft = this.draft.current;
  /** Error message for the last question, if it was not posted. */
  trouble = '';
  private categories: AnswerCategories | undefined;
  private hasBegun = false;

  constructor() {
    // A reload has closed the form.
    const stored = this.questionDraft.pipe(first(({ others }) => !!others));
    stored.pipe(observeOn(asapScheduler)).subscribe(() => this.hasBegun || this.putAside());
  }

  updateQuestionDraft(draft: QuestionDraft): void {
    this.draft.update(draft);
  }

  /**
   * Begins a question with texts from elsewhere, and keeps the former draft for later. If it was
   * begun with this title before, it is continued.
   */
  begin({ title = '', question = '' }: QuestionDraft): void {
    this.hasBegun = true;
    const { others = [], ...latest } = this.draft.latest;
    const kept = [latest, ...others].filter((one) => one.title || one.question || one.draft);
    const isSame = (one: QuestionDraft) =>
      one.title === title || (!!one.title && !one.question && title.startsWith(one.title));
    const former = kept.find(isSame);
    const rest = kept.filter((one) => one !== former);
    const begun = { draft: false, ...former, title, question: former?.question || question };
    this.draft.update({ ...begun, ...(rest.length && { others: rest }) });
  }

  /** Ends the current draft. The next unsent question takes its place. */
  endDraft(): void {
    const [next = {}, ...rest] = this.draft.latest.others ?? [];
    this.draft.update({ ...next, ...(rest.length && { others: rest }) });
  }

  /** Call this when the form was left. The draft that the user has saved becomes the current one. */
  putAside(): void {
    const { others = [], ...latest } = this.draft.latest;
    const saved = others.find(({ draft }) => draft);
    if (latest.draft || !saved) return;
    const rest = others.filter((one) => one !== saved);
    this.draft.update({ ...saved, others: [...rest, latest] });
  }

  async getAnswerCategories(): Promise<AnswerCategories | undefined> {
    if (!this.categories) {
      const request = this.api.getKv<AnswerCategories | null>('/drills/Question.do', EXCHANGE);
      const reply = await firstValueFrom(request);
      this.categories = reply?.sports && reply;
    }
    return this.categories;
  }

  /** Returns the server's index for the "General" category of a sport. */
  async calcFscIndex(sportName: string): Promise<number | undefined> {
    const pairs = (await this.getAnswerCategories())?.sports[sportName];
    return pairs?.find(([name]) => name === 'General')?.[1];
  }

  /** Returns the new thread, or false if the question was not posted; then the draft is kept. */
  async askQuestion(
    question: QuestionDraft,
    attachment?: Attachment | '' | null,
    sport?: Partial<SportDefinition>,
  ): Promise<AnswerThread | false> {
    this.trouble = NOT_SAVED;
    try {
      const asked = sport ?? (await firstValueFrom(this.account.sportService.currentSport));
      const index = await this.calcFscIndex(asked.sportName ?? '');
      // Without a category nobody would find the question.
      if (!this.categories) return false;
      const params = {
        ...EXCHANGE,
        ...attachedIds(attachment),
        scId: asked.sportCodeId,
        fscIndex: index ?? '',
        title: question.title ?? '',
        message: question.question ?? '',
      };
      const thread = await this.once.post({
        place: 'question',
        known: [],
        request: this.api.getKv<AnswerThread>(`${this.forum}/AskQuestion.do`, params),
        read: recordWith<AnswerThread>('threadId'),
        find: () => this.findOwn(question, asked),
      });
      this.endDraft();
      this.analytics.logEvent('question_asked');
      if (attachment) this.analytics.logEvent('question_asked_with_drill');
      return thread;
    } catch (error) {
      this.trouble = wordsFor(error, NOT_SAVED, 'your question was posted');
      return false;
    }
  }

  private async findOwn(
    { title = '', question = '' }: QuestionDraft,
    { sportNameHypenated }: Partial<SportDefinition>,
  ): Promise<AnswerThread | undefined> {
    const address = `${this.forum}/answers/generated_files/json/jsonImport.jsp`;
    const query = { jsonFile: `${sportNameHypenated}Newest.html` };
    const threads = await firstValueFrom(this.api.getKv<AnswerThread[] | null>(address, query));
    const me = Number(this.account.currentUser().user?.userAccountId);
    return threads?.find(
      (one) =>
        Number(one.question?.creatorId) === me &&
        one.title === title &&
        sameWords(one.question?.message ?? '', asMarkup(question)),
    );
  }
}
