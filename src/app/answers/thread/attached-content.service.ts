import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ApiService } from '../../core/api.service';
import { GeneralUtilsService } from '../../core/general-utils.service';
import type { CustomPracticeBean } from '../../core/records/custom-practice';
import type { IDrill } from '../../core/records/drill';
import { SETTINGS } from '../../core/settings';
import { readTexts } from '../../item/drill-fields';
import type { PicturedPlan } from '../../ui/plan-picture';
import type { ContentItem } from '../../viewer/content-item';
import type { AnswerThread, ForumMessage } from '../answer-thread';
import { contentLinkedIn } from './message-links';

export interface AttachedPlan extends PicturedPlan {
  sessionEntityId: number;
  title?: string;
  /** Title of the published plan. */
  publicTitle?: string;
}

/** A drill, a user-made item or a plan, depending on which id is set. */
export type AttachedRecord = Partial<Omit<IDrill, keyof CustomPracticeBean>> &
  Partial<CustomPracticeBean> &
  Partial<AttachedPlan>;

/** The items below each message, by its `forumMessageId`. */
export type AttachedContent = ReadonlyMap<number, readonly AttachedRecord[]>;

/** Records by their id. */
type Found = Record<string, AttachedRecord | undefined>;
interface ContentReply {
  drills?: Found;
  chalkBoards?: Found;
  sessions?: Found;
}

export function kindOf({ customPracticeId, practiceVariantId, sessionEntityId }: AttachedRecord) {
  if (customPracticeId) return 'SKETCH';
  if (practiceVariantId) return 'DRILL';
  return sessionEntityId ? 'SESSION' : 'UNKNOWN';
}

/**
 * Returns the viewer's slides, and the index of the item that the user pressed. Private plans are
 * left out: they open on their own, and their slides would have no button for that.
 */
export function slidesAround(pressed: AttachedRecord, records: readonly AttachedRecord[]) {
  const list = records.filter((one) => kindOf(one) !== 'SESSION' || !!one.publishedSessionUrl);
  return {
    content: list.map((content): ContentItem => ({ content, contentType: kindOf(content) })),
    initialIndex: list.indexOf(pressed),
  };
}

const keyOf = (one: AttachedRecord) =>
  one.oldPracticeCode ?? one.practiceVariantId ?? one.sessionEntityId ?? one.customPracticeId;

/** Removes items that appear twice, for example because two links lead to them. */
export function withoutRepeats(records: readonly AttachedRecord[]): AttachedRecord[] {
  const seen = new Set<unknown>();
  return records.filter((record) => !seen.has(keyOf(record)) && seen.add(keyOf(record)));
}

/**
 * Keeps the old lists of messages with the same items, so that their cards aren't rendered again.
 */
export function withOldRecords(content: AttachedContent, old: AttachedContent): AttachedContent {
  const keys = (records: readonly AttachedRecord[] = []) => records.map(keyOf).join();
  return new Map(
    [...content].map(([id, records]) => {
      const before = old.get(id);
      return [id, before && keys(before) === keys(records) ? before : records];
    }),
  );
}

interface Wanted {
  id: number;
  drills: number[];
  chalkBoards: number[];
  sessions: number[];
  codes: string[];
}

/**
 * Loads the drills, drawings and plans that are attached to a thread's messages or linked there.
 */
@Service()
export class AttachedContentService {
  private readonly api = inject(ApiService);
  private readonly settings = inject(SETTINGS);
  private readonly utils = inject(GeneralUtilsService);
  /** Domain of the web site without "www.", to recognise its pages in links. */
  readonly site = new URL(this.settings.publicSite).host.replace(/^www\./, '');

  /**
   * Calls `show` whenever more items have loaded. Resolves with all items, and the ids of messages
   * that lack some.
   */
  async load(
    thread: AnswerThread,
    show: (content: AttachedContent) => void,
  ): Promise<{ found: AttachedContent; failed: ReadonlySet<number> }> {
    const { messages = [], question, threadId } = thread;
    const wanted = [question, ...messages].flatMap((one) => (one ? [this.wantedBy(one)] : []));
    const found = new Map<number, AttachedRecord[]>();
    const failed = new Set<number>();
    const add = (id: number, records: AttachedRecord[]) => {
      if (!records.length) return;
      found.set(id, withoutRepeats([...(found.get(id) ?? []), ...records]));
      show(new Map(found));
    };
    const byIds = this.fetch(wanted, threadId).then((reply) => {
      for (const one of wanted) {
        if (!reply && idsIn(one).length) failed.add(one.id);
        add(one.id, [
          ...recordsOf(reply?.drills, one.drills),
          ...recordsOf(reply?.chalkBoards, one.chalkBoards),
          ...recordsOf(reply?.sessions, one.sessions),
        ]);
      }
    });
    const byCodes = wanted.map(async (one) => {
      if (!(await this.findByCodes(one, add))) failed.add(one.id);
    });
    await Promise.all([byIds, ...byCodes]);
    return { found, failed };
  }

  private wantedBy(message: ForumMessage): Wanted {
    const linked = contentLinkedIn(message.message, this.site);
    const plans = message.attachedSessions?.map((one) => one.sessionEntityId);
    return {
      id: message.forumMessageId,
      drills: message.attachedPracticeVariants?.map((one) => one.practiceVariantId) ?? [],
      chalkBoards: message.attachedCustomPractices?.map((one) => one.customPracticeId) ?? [],
      // Without this list, the record comes from a page that shows no plans.
      sessions: plans ? [...plans, ...linked.sessionIds] : [],
      codes: linked.practiceCodes,
    };
  }

  /** Loads the items of all messages in one request. */
  private async fetch(wanted: Wanted[], threadId: number): Promise<ContentReply | undefined> {
    if (!wanted.some((one) => idsIn(one).length)) return undefined;
    const ids = {
      drillIds: wanted.flatMap(({ drills }) => drills),
      sessionIds: wanted.flatMap(({ sessions }) => sessions),
      chalkBoardIds: wanted.flatMap(({ chalkBoards }) => chalkBoards),
    };
    const query = { contentIds: JSON.stringify(ids), dec: 'none', lc: 'en', answersMain: threadId };
    const address = `${this.settings.productionServer}/drills/JSON/GetContent.do`;
    const request = this.api.getKv<ContentReply>(address, query);
    return firstValueFrom(request).catch(() => undefined);
  }

  /** Loads linked drills by their old codes, one request each. Resolves to false if one failed. */
  private async findByCodes(
    { codes, id }: Wanted,
    add: (id: number, records: AttachedRecord[]) => void,
  ): Promise<boolean> {
    let isWhole = true;
    for (const opc of new Set(codes)) {
      const query = { opc, dec: 'none' };
      const request = this.api.postKv<AttachedRecord[]>('/drills/FindDrill.do', query, { ttl: 0 });
      const reply = await firstValueFrom(request).catch(() => undefined);
      isWhole &&= reply !== undefined;
      const drills = (reply ?? []).slice(0, 1);
      for (const drill of drills) readTexts(drill, (text) => this.utils.insertXML(text));
      add(id, drills);
    }
    return isWhole;
  }
}

const idsIn = ({ chalkBoards, drills, sessions }: Wanted): number[] => [
  ...drills,
  ...chalkBoards,
  ...sessions,
];

function recordsOf(found: Found | undefined, ids: number[]): AttachedRecord[] {
  const inOrder = [...new Set(ids)].sort((one, other) => one - other);
  return inOrder.flatMap((id) => found?.[id] ?? []);
}
