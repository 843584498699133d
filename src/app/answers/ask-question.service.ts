import { computed, effect, inject, Service, signal, untracked } from '@angular/core';
import { BehaviorSubject, firstValueFrom } from 'rxjs';
import { PostOnceService } from '../account/post-once.service';
import { TextDraftsService } from '../account/text-drafts.service';
import { UserAccountService } from '../account/user-account.service';
import { AnalyticsService } from '../core/analytics.service';
import { ApiService } from '../core/api.service';
import { escapeHtml, haveSameText } from '../core/compare';
import { nextMoment } from '../core/draft-storage';
import { recordWith, failureMessage } from '../core/http/send-and-confirm';
import { SETTINGS } from '../core/settings';
import type { SportDefinition } from '../core/sports/sport-definition';
import type { AnswerThread } from './answer-thread';
import { attachedIds, type Attachment, type QuestionDraft } from './drafts';

interface AnswerCategories {
  sports: Record<string, [name: string, index: number][]>;
}

/** What the form for a question was opened with. */
interface Opening extends Pick<QuestionDraft, 'title' | 'question'> {
  item?: Attachment;
  /** Name of the sport in whose forum the form was opened; empty to continue the saved draft. */
  forum?: string;
  /** Whether the saved draft must stay as it is. */
  isNew?: boolean;
}

/** The keys of all unsent questions begin with this. */
const DRAFT_KEY = 'question draft';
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
  private readonly textDrafts = inject(TextDraftsService);
  /** Keys of the questions that are being posted. */
  private readonly posting = signal<readonly string[]>([]);
  /** Questions that the user could continue, the latest first. */
  private readonly unsent = computed(() =>
    this.textDrafts
      .all(DRAFT_KEY)
      .filter(([draftKey]) => !this.posting().includes(draftKey))
      .map(([draftKey, text]): QuestionDraft => ({ ...JSON.parse(text), draftKey }))
      .reverse(),
  );
  private readonly openDraft = computed(() => this.unsent().find(({ draft }) => draft) ?? {});
  private readonly drafts = new BehaviorSubject<QuestionDraft>(untracked(this.openDraft));
  /** The question that the user has saved as a draft; `{}` if there is none. */
  readonly questionDraft = this.drafts.asObservable();
  /** Error message for the last question, if it was not posted. */
  errorMessage = '';
  private categories: AnswerCategories | undefined;

  constructor() {
    effect(() => this.drafts.next(this.openDraft()));
  }

  /**
   * Stores a question under its key. One without texts or an attachment is deleted. If it is open,
   * the one that was open before closes, because an item can be attached to only one.
   */
  updateQuestionDraft({ draftKey = DRAFT_KEY, ...draft }: QuestionDraft): void {
    const { title, question, hasAttachment, uploading } = draft;
    const isEmpty = !(draft.draft || title || question || hasAttachment || uploading);
    const others = draft.draft ? untracked(this.unsent).filter((one) => one.draft) : [];
    for (const other of others) {
      if (other.draftKey !== draftKey) this.updateQuestionDraft({ ...other, draft: false });
    }
    this.textDrafts.keepFields(draftKey, isEmpty ? {} : draft);
  }

  /** Whether this device has the question, and it was neither posted nor discarded. */
  isStored({ draftKey = DRAFT_KEY }: QuestionDraft): boolean {
    return !!this.textDrafts.read(draftKey);
  }

  /** Returns the unsent question that belongs to where the form was opened, or else a new one. */
  questionFor({ item, forum, title, question, isNew }: Opening): QuestionDraft {
    const origin = item ? originOf(item) : forum;
    const belongs = (one: QuestionDraft): boolean => {
      if (item) return one.draft ? !isNew : !!origin && one.origin === origin;
      if (title || question) return title ? one.title === title : one.question === question;
      return one.draft
        ? !forum || one.sport?.sportName === forum
        : !one.origin || one.origin === forum;
    };
    const found = untracked(this.unsent).filter(belongs);
    const draft = item && found.find((one) => one.draft);
    return draft ?? found[0] ?? { draftKey: `${DRAFT_KEY} ${nextMoment()}`, origin };
  }

  /** Returns the title of the unsent question that was begun on the page of this item. */
  titleAbout(item: Attachment | undefined): string {
    const origin = item && originOf(item);
    const isAbout = (one: QuestionDraft) => !one.draft && !!origin && one.origin === origin;
    return this.unsent().find(isAbout)?.title ?? '';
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

  /**
   * Returns the new thread, or false if the question was not posted; then the draft is kept. The
   * user may begin another question meanwhile.
   */
  async askQuestion(
    question: QuestionDraft,
    attachment?: Attachment | '' | null,
    sport?: Partial<SportDefinition>,
  ): Promise<AnswerThread | false> {
    const { draftKey = DRAFT_KEY } = question;
    this.errorMessage = NOT_SAVED;
    this.posting.update((keys) => [...keys, draftKey]);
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
        draftKey: 'question',
        known: [],
        request: this.api.getKv<AnswerThread>(`${this.forum}/AskQuestion.do`, params),
        read: recordWith<AnswerThread>('threadId'),
        find: () => this.findOwn(question, asked),
      });
      this.textDrafts.forget(draftKey);
      this.analytics.logEvent('question_asked');
      if (attachment) this.analytics.logEvent('question_asked_with_drill');
      return thread;
    } catch (error) {
      this.errorMessage = failureMessage(error, NOT_SAVED, 'your question was posted');
      return false;
    } finally {
      this.posting.update((keys) => keys.filter((one) => one !== draftKey));
    }
  }

  private async findOwn(
    { title = '', question = '' }: QuestionDraft,
    { sportNameHypenated }: Partial<SportDefinition>,
  ): Promise<AnswerThread | undefined> {
    const address = `${this.forum}/answers/generated_files/json/jsonImport.jsp`;
    const query = { jsonFile: `${sportNameHypenated}Newest.html` };
    const request = this.api.getKv<AnswerThread[] | null>(address, query, { quiet: true });
    const threads = await firstValueFrom(request).catch((error) => {
      // A forum without questions has no list.
      if ([404, 500].includes(error?.status)) return [];
      throw error;
    });
    const me = Number(this.account.currentUser().user?.userAccountId);
    return threads?.find(
      (one) =>
        Number(one.question?.creatorId) === me &&
        one.title === title &&
        haveSameText(one.question?.message ?? '', escapeHtml(question)),
    );
  }
}

/** Returns the `origin` of a question about this item: the item's id with its field's name. */
const originOf = (item: Attachment): string =>
  Object.entries(attachedIds(item))
    .filter(([, id]) => id)
    .join();
