import { inject, Service } from '@angular/core';
import { BehaviorSubject, firstValueFrom } from 'rxjs';
import { ApiService } from '../../core/api.service';
import { GeneralUtilsService } from '../../core/general-utils.service';
import type { CustomPracticeBean } from '../../core/records/custom-practice';
import type { IDrill } from '../../core/records/drill';
import { SETTINGS } from '../../core/settings';
import { sleep } from '../../core/timing';
import { readTexts } from '../../item/drill-fields';
import type { PlanSummary } from '../../plans/published-plan';
import type { BotContent } from '../bot-message';
import { BotSearchService } from '../tools/bot-search.service';
import { type BotAttachment, type BotVideo } from './bot-attachment';
import { linksIn } from './links-in-text';
import { VerifiedLinks } from './verified-links';

/** How often plans and drawings are requested, together, in ms. */
const BATCH_INTERVAL_MS = 1000;
const CHECK_INTERVAL_MS = 100;
/** Delay in ms before failed checks are repeated. It doubles each time. */
const RETRY_DELAY_MS = 10_000;
const MAX_RETRIES = 5;
/** Nobody waits for these requests, so don't report their errors. */
const QUIETLY = { quiet: true, ttl: 0 };
/** Ids that were published, but are no plans. */
const BAD_SESSIONS = new Set([9_982_456, 9_907_321]);

interface ContentReply {
  sessions?: Record<string, PlanSummary>;
  chalkBoards?: Record<string, CustomPracticeBean>;
}

/**
 * Finds the links in the assistant's messages, and checks them before the user can open them. An
 * answer from the server is final; failed checks are repeated.
 */
@Service()
export class BotUtilsService {
  private readonly api = inject(ApiService);
  private readonly searches = inject(BotSearchService);
  private readonly settings = inject(SETTINGS);
  private readonly utils = inject(GeneralUtilsService);
  private readonly verified = inject(VerifiedLinks);
  private readonly updates = new BehaviorSubject(0);
  /** Number of links with a final result. */
  readonly attachmentUpdateProgress = this.updates.asObservable();

  private queue: BotAttachment[] = [];
  /** Links for the next shared request. */
  private batch: BotAttachment[] = [];
  /**
   * Links whose check has failed. They are checked again with the next message or connection, or
   * after a delay.
   */
  private unsettled: BotAttachment[] = [];
  private isChecking = false;
  private next: Promise<void> | undefined;
  /** Number of repeated checks since the last message. */
  private retries = 0;
  private nextBatch: ReturnType<typeof setTimeout> | undefined;

  constructor() {
    addEventListener('online', () => this.push([]));
  }

  /** Returns the links in a message, and starts to check them. */
  checkLinks(content: readonly BotContent[], sportCodeId: number): BotAttachment[] {
    const attachments = content.flatMap(({ text }) =>
      text ? linksIn(text.value, this.settings.siteDomain, sportCodeId) : [],
    );
    if (attachments.length) this.push(attachments);
    return attachments;
  }

  private push(attachments: readonly BotAttachment[], retries = 0): void {
    this.retries = retries;
    this.queue.push(...this.unsettled.splice(0), ...attachments.filter((each) => !this.know(each)));
    void this.checkAll();
  }

  /** Uses the result of an earlier check, if there is one. */
  private know(attachment: BotAttachment): boolean {
    const known = this.verified.get(attachment.url);
    if (known) this.settle(attachment, known.data.content);
    return !!known;
  }

  private async checkAll(): Promise<void> {
    if (this.isChecking) return;
    this.isChecking = true;
    while (this.queue.length) {
      const [attachment] = this.queue.splice(0, 1);
      await this.check(attachment).catch(() => this.leaveOpen(attachment));
      await sleep(CHECK_INTERVAL_MS);
    }
    this.isChecking = false;
  }

  private leaveOpen(...attachments: BotAttachment[]): void {
    this.unsettled.push(...attachments);
    if (this.retries >= MAX_RETRIES) return;
    this.next ??= sleep(RETRY_DELAY_MS * 2 ** this.retries).then(() => {
      this.next = undefined;
      this.push([], this.retries + 1);
    });
  }

  private async check(attachment: BotAttachment): Promise<void> {
    const { data, sportCodeId = -1, type } = attachment;
    const { id = NaN, stringId = '' } = data;
    if (type === 'drill') this.settle(attachment, await this.findDrill(stringId));
    else if (type === 'youtube') {
      const saved = this.searches.findSavedYoutube(stringId, sportCodeId);
      this.settle(attachment, saved ?? this.video(stringId));
    } else if (type === 'answer') {
      // Only a saved search can confirm a question. Without one, the link stays pending.
      const answer = this.searches.findSavedAnswer(stringId, sportCodeId);
      if (answer) this.settle(attachment, answer);
    } else if (type === 'sessionPlan' && BAD_SESSIONS.has(id)) this.settle(attachment, undefined);
    else if (id) {
      this.batch.push(attachment);
      this.nextBatch ??= setTimeout(() => void this.loadContentIds(), BATCH_INTERVAL_MS);
    }
  }

  private async findDrill(opc: string): Promise<IDrill | undefined> {
    const request = this.api.postKv<IDrill[]>('/drills/FindDrill.do', { opc }, QUIETLY);
    const found = await firstValueFrom(request);
    if (!Array.isArray(found)) throw new Error('The reply is no list of drills.');
    const [drill] = found;
    if (drill) readTexts(drill, (text) => this.utils.insertXML(text));
    return drill;
  }

  /** Videos need no check, because the video site's player reports missing ones. */
  private video(id: string): BotVideo {
    const url = `http://www.youtube.com/watch?v=${id}`;
    const thumb = `${this.settings.videoStills}/vi/${id}/default.jpg`;
    return {
      type: 'web video',
      kvVidId: id,
      title: '',
      description: '',
      thumb,
      url,
      pageHref: url,
    };
  }

  private async loadContentIds(): Promise<void> {
    this.nextBatch = undefined;
    const batch = this.batch.splice(0);
    const ids = (type: string) => [
      ...new Set(batch.filter((each) => each.type === type).map(({ data }) => data.id)),
    ];
    const sessionIds = ids('sessionPlan');
    const contentIds = JSON.stringify({ drillIds: [], sessionIds, chalkBoardIds: ids('sketch') });
    const query = { contentIds, lc: 'en', answersMain: 40_297 };
    try {
      const request = this.api.getKv<ContentReply | null>(
        'drills/JSON/GetContent.do',
        query,
        QUIETLY,
      );
      const reply = await firstValueFrom(request);
      if (!reply || typeof reply !== 'object') throw new Error('The reply holds no content.');
      for (const attachment of batch) this.compare(attachment, reply);
    } catch {
      this.leaveOpen(...batch);
    }
  }

  /** If a plan is missing in the reply, it doesn't exist. A missing drawing proves nothing. */
  private compare(attachment: BotAttachment, { chalkBoards, sessions }: ContentReply): void {
    const id = `${attachment.data.id}`;
    if (attachment.type === 'sessionPlan') {
      const plan = sessions?.[id];
      const page = plan?.publishedSessionUrl;
      const isItsPage = page !== undefined && attachment.url.includes(page);
      this.settle(attachment, isItsPage ? plan : undefined);
    } else if (chalkBoards?.[id]) this.settle(attachment, chalkBoards[id]);
  }

  private settle(attachment: BotAttachment, content: BotAttachment['data']['content']): void {
    attachment.valid = !!content;
    Object.assign(attachment.data, { content });
    this.verified.keep(attachment);
    this.updates.next(this.updates.value + 1);
  }
}
