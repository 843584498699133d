import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ApiService } from '../../core/api.service';
import { SETTINGS } from '../../core/settings';
import { viewLogAddress } from './view-log';
import { FeedbackService } from '../../core/diagnostics/feedback.service';
import { directoryFromId, GeneralUtilsService } from '../../core/general-utils.service';
import type { Values } from '../../core/http/query';
import { tryReadLenient } from '../../core/lenient-reader';
import { SportDefinitionsService } from '../../core/sports/sport-definitions.service';
import type { IDrill } from '../../core/records/drill';
import type { RelatedContent } from '../../item/related/related-content.service';
import { isSet } from '../../core/records/drill';
import { RelatedContentService } from '../../item/related/related-content.service';
import { codeInPath, drillId, drillPath, readTexts, unwrapDrill } from '../../item/drill-fields';

/** A drill as a list, a search or a plan hands it to its page. */
export type OpenedDrill = IDrill & { practice?: { oldPracticeCode?: string } };

/** A promise to the server's own cache, in seconds. */
const DAY = 86_400;
const WANTED = '{"sessions":true,"drills":true, "questions": true}';

/** Texts that the server sends with their markup escaped. */
const PAGE_TEXTS = ['progression', 'setup', 'introduction', 'discussion'] as const;

/** Fetches what a drill's page shows beyond the record that opened it. */
@Service()
export class DrillPageService {
  private readonly api = inject(ApiService);
  private readonly utils = inject(GeneralUtilsService);
  private readonly sports = inject(SportDefinitionsService);
  private readonly feedback = inject(FeedbackService);
  private readonly related = inject(RelatedContentService);
  private readonly server = inject(SETTINGS).productionServer;

  /** The whole drill, `null` when the library has it no more, or nothing when it did not come. */
  async load(opened: OpenedDrill, isSearchHit = false): Promise<IDrill | null | undefined> {
    const drill: OpenedDrill = unwrapDrill(opened);
    const reply = await this.fetchPage(drill);
    if (reply === undefined) return undefined;
    const found = await this.readPage(reply, drill);
    if (!found) return found;
    const base = isSearchHit ? opened.data : drill;
    const { pageHref } = drill;
    const whole = { ...base, ...found, ...(pageHref && { pageHref }) };
    return this.complete(whole as IDrill);
  }

  private async fetchPage(drill: OpenedDrill): Promise<string | undefined> {
    const path = drillPath(drill);
    let code = drill.oldPracticeCode || drill.practice?.oldPracticeCode;
    if (path) {
      const request = this.api.getPage(`/${path}`, { dec: 'dirDrill' }, DAY);
      const page = await firstValueFrom(request).catch(() => undefined);
      if (page !== undefined) return page;
      code ||= codeInPath(drill.pageHref ?? '');
    }
    if (!code) return undefined;
    const request = this.api.getKvText('/drills/FindDrill.do', { opc: code }, { ttl: DAY });
    return firstValueFrom(request).catch(() => undefined);
  }

  private async readPage(
    reply: string,
    drill: IDrill,
  ): Promise<Partial<IDrill> | null | undefined> {
    if (!reply.trim() && drill.oldPracticeCode) {
      const found = await this.drill404(drill.oldPracticeCode);
      if (!found) console.error(`Could not find drill ${drill.oldPracticeCode}`);
      return found;
    }
    const record = tryReadLenient<Partial<IDrill> | Partial<IDrill>[]>(reply);
    if (!record || typeof record !== 'object') return undefined;
    return Array.isArray(record) ? (record[0] ?? {}) : record;
  }

  /** Looks for a drill whose page is gone; the developers hear of one that is nowhere. */
  async drill404(code: string): Promise<IDrill | null | undefined> {
    let missing: null | undefined = null;
    try {
      const request = this.api.postKv<IDrill[]>('/drills/FindDrill.do', { opc: code }, { ttl: 0 });
      const found = (await firstValueFrom(request))?.[0];
      if (found) return found;
    } catch (error) {
      console.error('error in 404 catchere', error);
      missing = undefined;
    }
    void this.feedback.sendFeedback('catch 404 and find', `could not find${code}`);
    return missing;
  }

  private complete(drill: IDrill): IDrill {
    readTexts(drill, (text) => this.utils.insertXML(text));
    for (const name of PAGE_TEXTS) drill[name] = this.utils.insertXML(drill[name]);
    drill.pVId ||= drill.practiceVariantId && String(drill.practiceVariantId);
    drill.sportCodeId ||=
      this.sports.getSportCodeId(drill.pracSportName ?? '') ??
      this.sports.getSportCodeId(drill.sportName ?? '');
    const [hasHtml5, hasMp4, hasSvg] = [drill.hasHtml5, drill.hasMp4, drill.hasSvg].map(isSet);
    return { ...drill, hasHtml5, hasMp4, hasSvg };
  }

  /** The address by which the server counts a view. */
  viewLog(drill: IDrill, userLogBeanId: number | undefined, fromNewsfeed: boolean): string {
    return viewLogAddress(this.server, drill, userLogBeanId, fromNewsfeed);
  }

  /** What goes with a drill; each list that comes is handed to `show`. */
  loadRelated(drill: IDrill, show: (content: RelatedContent) => void): Promise<void> {
    const file = `/relatedContent/drills${directoryFromId(drillId(drill))}/sessions_drills_questions.js`;
    return this.related.load({ file, query: relatedQuery(drill) }, show);
  }

  /** What goes with a drill as the server works it out now; nothing when it can't. */
  fetchRelated(drill: IDrill): Promise<RelatedContent | undefined> {
    return this.related.fetch(relatedQuery(drill));
  }
}

function relatedQuery(drill: IDrill): Values | undefined {
  const { sportCodeId, languageCode = 'en' } = drill;
  if (!sportCodeId) return undefined;
  return { scId: sportCodeId, pvId: drillId(drill), options: WANTED, limit: 4, lc: languageCode };
}
