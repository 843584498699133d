import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ApiService } from '../../core/api.service';
import { FeedbackService } from '../../core/diagnostics/feedback.service';
import { directoryFromId, GeneralUtilsService } from '../../core/general-utils.service';
import type { Values } from '../../core/http/query';
import { tryReadLenient } from '../../core/lenient-reader';
import type { IDrill } from '../../core/records/drill';
import { isSet } from '../../core/records/drill';
import { SETTINGS } from '../../core/settings';
import { SportDefinitionsService } from '../../core/sports/sport-definitions.service';
import { codeInPath, drillId, drillPath, readTexts, unwrapDrill } from '../../item/drill-fields';
import type { RelatedContent } from '../../item/related/related-content.service';
import { RelatedContentService } from '../../item/related/related-content.service';
import { viewLogAddress } from './view-log';

/** A drill's record from a list, a search or a plan. */
export type OpenedDrill = IDrill & { practice?: { oldPracticeCode?: string } };

/** How long the server may cache a page, in seconds. */
const DAY = 86_400;
const WANTED = '{"sessions":true,"drills":true, "questions": true}';

/** Texts whose HTML the server sends escaped. */
const PAGE_TEXTS = ['introduction', 'discussion'] as const;

/** Loads what a drill's page shows beyond the record that opened it. */
@Service()
export class DrillPageService {
  private readonly api = inject(ApiService);
  private readonly utils = inject(GeneralUtilsService);
  private readonly sports = inject(SportDefinitionsService);
  private readonly feedback = inject(FeedbackService);
  private readonly related = inject(RelatedContentService);
  private readonly server = inject(SETTINGS).productionServer;
  /** Complete drills, by the record that opened them: they are forgotten together with its list. */
  private readonly loaded = new WeakMap<OpenedDrill, IDrill>();

  /** Returns the complete drill if it was loaded before. */
  known(opened: OpenedDrill | undefined): IDrill | undefined {
    return opened && this.loaded.get(opened);
  }

  /**
   * Resolves to the complete drill, to null if it is no longer in the library, or to undefined if
   * it could not be loaded.
   */
  async load(opened: OpenedDrill): Promise<IDrill | null | undefined> {
    const known = this.known(opened);
    if (known) return known;
    const drill: OpenedDrill = unwrapDrill(opened);
    const reply = await this.fetchPage(drill);
    if (reply === undefined) return undefined;
    const found = await this.readPage(reply, drill);
    if (!found) return found;
    const { pageHref } = drill;
    const merged = { ...drill, ...found, ...(pageHref && { pageHref }) };
    const whole = this.complete(merged as IDrill);
    this.loaded.set(opened, whole);
    return whole;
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

  /**
   * Looks for a drill whose page doesn't exist, and sends a report to the developers if there is
   * none.
   */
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
    drill.practiceVariantId ||= drillId(drill);
    drill.sportCodeId ||=
      this.sports.getSportCodeId(drill.pracSportName ?? '') ??
      this.sports.getSportCodeId(drill.sportName ?? '');
    const [hasHtml5, hasMp4, hasSvg] = [drill.hasHtml5, drill.hasMp4, drill.hasSvg].map(isSet);
    return { ...drill, hasHtml5, hasMp4, hasSvg };
  }

  /** Returns the address that makes the server count a view. */
  viewLog(drill: IDrill, userLogBeanId: number | undefined, fromNewsfeed: boolean): string {
    return viewLogAddress(this.server, drill, userLogBeanId, fromNewsfeed);
  }

  /** Loads related content and calls `show` with each result. */
  loadRelated(drill: IDrill, show: (content: RelatedContent) => void): Promise<void> {
    const file = `/relatedContent/drills${directoryFromId(drillId(drill))}/sessions_drills_questions.js`;
    return this.related.load({ file, query: relatedQuery(drill) }, show);
  }

  /** Asks the server to compute the related content again. Resolves to undefined if it can't. */
  fetchRelated(drill: IDrill): Promise<RelatedContent | undefined> {
    return this.related.fetch(relatedQuery(drill));
  }
}

function relatedQuery(drill: IDrill): Values | undefined {
  const { sportCodeId, languageCode = 'en' } = drill;
  if (!sportCodeId) return undefined;
  return { scId: sportCodeId, pvId: drillId(drill), options: WANTED, limit: 4, lc: languageCode };
}
