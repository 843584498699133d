import { inject, Service, signal } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ApiService } from '../../core/api.service';
import { DateUtilsService } from '../../core/date-utils.service';
import { SETTINGS } from '../../core/settings';
import type { Sport } from '../../core/sports/sport-definition';
import { noteOwnChange } from '../../search/own-changes';
import type { AnswerThread } from '../answer-thread';
import {
  type FaqSection,
  findInLists,
  type FoundThread,
  type HelpVideo,
  listTypes,
  type QuestionLists,
} from './question-lists';

/** The loaded lists of a sport's forum, or of the help centre. */
export interface ForumLists {
  lists: Partial<QuestionLists>;
  faq?: FaqSection[];
  /** Whether every request for a list has ended. */
  isLoaded: boolean;
  /** Whether some of the lists are missing. */
  hasFailed: boolean;
}

/** The server's name for the forum of the help centre. */
export const HELP_CENTRE = 'Support';

const NOTHING: ForumLists = { lists: {}, isLoaded: false, hasFailed: false };

/** Loads and caches the lists of questions of each sport and of the help centre. */
@Service()
export class AnswersHomeService {
  private readonly api = inject(ApiService);
  private readonly dates = inject(DateUtilsService);
  private readonly server = inject(SETTINGS).productionServer;
  private readonly types = listTypes((date) => this.dates.convertStringDate(date));

  private readonly forums = signal<ReadonlyMap<string, ForumLists>>(new Map());
  private readonly loads = new Map<string, Promise<void>>();

  /**
   * Returns the forum with that name (see `nameOf`). While it is loading again, the old lists stay.
   */
  forum(name: string): ForumLists {
    return this.forums().get(name) ?? NOTHING;
  }

  /** Loads the lists of a sport or of the help centre, even if they are cached. */
  getQuestionLists(sport: Sport, helpCenter = false): Promise<void> {
    return this.load(nameOf(sport, helpCenter));
  }

  /** Call this after something was posted: it reloads all lists that were loaded before. */
  refresh(): void {
    noteOwnChange();
    const names = new Set([...this.forums().keys(), ...this.loads.keys()]);
    for (const name of names) void this.loadAgain(name);
  }

  /** Finds the list that contains a thread, so that the user can swipe to its neighbours. */
  async getAnswerInList(page: string, forum: string): Promise<FoundThread | undefined> {
    const find = () => findInLists(this.forum(forum).lists, page);
    // The other lists may still be loading.
    if (!find() && !this.forum(forum).isLoaded) await (this.loads.get(forum) ?? this.load(forum));
    return find();
  }

  /** Returns the help centre's video for a question, if there is one. */
  videoAbout({ imageUrl, pageName, vimeoId }: AnswerThread): HelpVideo | undefined {
    if (vimeoId) return { vimeoId, imageUrl };
    const entries = this.forum(HELP_CENTRE).faq?.flatMap(({ content }) => content);
    const video = entries?.find((entry) => entry.vimeoId && entry.targetUrl === pageName);
    return video?.vimeoId ? { vimeoId: video.vimeoId, imageUrl: video.imageUrl } : undefined;
  }

  /** Adds a new question to the top of the newest ones. */
  addQuestion(thread: AnswerThread, forum: string): void {
    noteOwnChange();
    const { lists } = this.forum(forum);
    if (lists.newest) this.keep(forum, { lists: { ...lists, newest: [thread, ...lists.newest] } });
  }

  private load(name: string): Promise<void> {
    const known = this.loads.get(name);
    if (known) return known;
    const load = this.loadAll(name).finally(() => this.loads.delete(name));
    this.loads.set(name, load);
    return load;
  }

  /** The reply to a running request may lack the latest post. */
  private async loadAgain(name: string): Promise<void> {
    await this.loads.get(name);
    await this.load(name);
  }

  private async loadAll(forum: string): Promise<void> {
    let hasFailed = false;
    // Load them in parallel, so that a slow server causes only one wait.
    const reading = this.types.map(async ({ type, name, order }) => {
      const list = await this.read<AnswerThread[]>(
        '/drills/answers/generated_files/json/jsonImport.jsp',
        { jsonFile: `${forum}${type}.html` },
      );
      // If the request failed, keep the old list.
      const { lists } = this.forum(forum);
      const sorted = list?.sort(order) ?? lists[name];
      hasFailed ||= !sorted;
      this.keep(forum, { lists: { ...lists, [name]: sorted } });
    });
    await Promise.all(reading);
    this.keep(forum, { isLoaded: true, hasFailed });
    // Don't wait for the pictures of the videos.
    if (forum === HELP_CENTRE) void this.loadFaq();
  }

  private async loadFaq(): Promise<void> {
    const read = await this.read<FaqSection[]>('/drills/layout/2021/faq-data/faq.json');
    if (!read) {
      if (!this.forum(HELP_CENTRE).faq) this.keep(HELP_CENTRE, { hasFailed: true });
      return;
    }
    const sections = read.filter(({ content }) => content);
    const items = sections.flatMap(({ content }) => content);
    const before = this.forum(HELP_CENTRE).faq?.flatMap(({ content }) => content) ?? [];
    const pictures = new Map(before.map(({ vimeoId, imageUrl }) => [vimeoId, imageUrl]));
    for (const item of items) {
      item.pageName = item.targetUrl;
      item.imageUrl ||= pictures.get(item.vimeoId);
    }
    const show = () =>
      this.keep(HELP_CENTRE, {
        faq: sections.map((section) => ({
          ...section,
          content: section.content.map((item) => ({ ...item })),
        })),
      });
    show();
    for (const item of items) {
      if (!item.vimeoId || item.imageUrl) continue;
      item.imageUrl = await this.pictureOf(item.vimeoId);
      if (item.imageUrl) show();
    }
  }

  private async pictureOf(vimeoId: string): Promise<string | undefined> {
    const address = `${this.server}/corvane/data/video/vimeoSnippet.jsp?vId=${vimeoId}.json`;
    try {
      const text = await firstValueFrom(this.api.absoluteGetText25(address));
      return (JSON.parse(text) as { thumbnail_medium?: string }[])[0]?.thumbnail_medium;
    } catch {
      return undefined;
    }
  }

  /** Resolves to nothing if the request fails or the reply is no list. */
  private async read<T extends unknown[]>(path: string, query = {}): Promise<T | undefined> {
    const request = this.api.getKv<T>(this.server + path, { ...query, dec: 'none' });
    const reply = await firstValueFrom(request).catch(() => undefined);
    return Array.isArray(reply) ? (reply.filter(Boolean) as T) : undefined;
  }

  private keep(name: string, changes: Partial<ForumLists>): void {
    this.forums.update((all) => new Map(all).set(name, { ...this.forum(name), ...changes }));
  }
}

/** Old accounts may have the help centre (4278) as their current sport. */
export const nameOf = ({ sportCodeId, sportNameHypenated }: Sport, helpCenter: boolean): string =>
  helpCenter || sportCodeId === 4278 ? HELP_CENTRE : (sportNameHypenated ?? '');
