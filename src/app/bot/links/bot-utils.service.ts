import { inject, Service } from '@angular/core';
import { BehaviorSubject, firstValueFrom } from 'rxjs';
import { ApiService } from '../../core/api.service';
import { pause } from '../../core/pause';
import type { CustomPracticeBean } from '../../core/records/custom-practice';
import type { IDrill } from '../../core/records/drill';
import { SETTINGS } from '../../core/settings';
import type { PlanSummary } from '../../plans/published-plan';
import type { BotContent } from '../bot-message';
import { BotSearchService } from '../tools/bot-search.service';
import { type BotAttachment, type BotVideo } from './bot-attachment';
import { linksIn } from './links-in-text';
import { VerifiedLinks } from './verified-links';

/** Plans and drawings are asked for together, so often; ms. */
const BATCH = 1000;
const BETWEEN_CHECKS = 100;
/** Until what could not be learnt is asked for again, each time twice as long; ms. */
const RETRY = 10_000;
const RETRIES = 5;
/** Nobody waits for it, or could do anything about a failure. */
const QUIETLY = { quiet: true, ttl: 0 };
/** Published once, and known to be no plans. */
const BAD_SESSIONS = new Set([9_982_456, 9_907_321]);

interface ContentReply {
  sessions?: Record<string, PlanSummary>;
  chalkBoards?: Record<string, CustomPracticeBean>;
}

/**
 * Finds the links in what an assistant writes, and checks that they lead somewhere before anybody is offered
 * them. An answer of the server settles a link for good; a failure settles nothing.
 */
@Service()
export class BotUtilsService {
  private readonly api = inject(ApiService);
  private readonly searches = inject(BotSearchService);
  private readonly settings = inject(SETTINGS);
  private readonly verified = inject(VerifiedLinks);
  private readonly updates = new BehaviorSubject(0);
  /** Counts the links that were settled. */
  readonly attachmentUpdateProgress = this.updates.asObservable();

  private queue: BotAttachment[] = [];
  /** Those that the next batch asks for. */
  private batch: BotAttachment[] = [];
  /** Those whose check has failed; the next try comes with a message, a connection or after a while. */
  private unsettled: BotAttachment[] = [];
  private isChecking = false;
  private next: Promise<void> | undefined;
  /** How often the unsettled were asked for since the last message. */
  private retries = 0;
  private nextBatch: ReturnType<typeof setTimeout> | undefined;

  constructor() {
    addEventListener('online', () => this.push([]));
  }

  /** The links in a message's texts, which are then checked. */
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

  /** What was settled before needs no check. */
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
      await pause(BETWEEN_CHECKS);
    }
    this.isChecking = false;
  }

  private leaveOpen(...attachments: BotAttachment[]): void {
    this.unsettled.push(...attachments);
    if (this.retries >= RETRIES) return;
    this.next ??= pause(RETRY * 2 ** this.retries).then(() => {
      this.next = undefined;
      this.push([], this.retries + 1);
    });
  }

  private async check(attachment: BotAttachment): Promise<void> {
    const { data, sportCodeId = -1, type } = attachment;
    const { id = NaN, stringId = '' } = data;
    if (type === 'drill') this.settle(attachment, await this.findDrill(stringId));
    else if (type === 'youtube') {
      this.settle(attachment, this.searches.findSavedYoutube(stringId, sportCodeId) ?? this.film(stringId)); // prettier-ignore
    } else if (type === 'answer') {
      // Only a search tells of a thread; until one does, nothing is known of the link.
      const answer = this.searches.findSavedAnswer(stringId, sportCodeId);
      if (answer) this.settle(attachment, answer);
    } else if (type === 'sessionPlan' && BAD_SESSIONS.has(id)) this.settle(attachment, undefined);
    else if (id) {
      this.batch.push(attachment);
      this.nextBatch ??= setTimeout(() => void this.loadContentIds(), BATCH);
    }
  }

  private async findDrill(opc: string): Promise<IDrill | undefined> {
    const request = this.api.postKv<IDrill[]>('/drills/FindDrill.do', { opc }, QUIETLY);
    const found = await firstValueFrom(request);
    if (!Array.isArray(found)) throw new Error('The reply is no list of drills.');
    return found[0];
  }

  /** A film needs no check: the video site's player says when it is gone. */
  private film(id: string): BotVideo {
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

  /** A plan that the server does not know is gone; of drawings it does not tell. */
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
