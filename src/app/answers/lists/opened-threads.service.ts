import type { HttpErrorResponse } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { filter, firstValueFrom, Subject } from 'rxjs';
import { SportChoiceService } from '../../account/sport-choice.service';
import { UserAccountService } from '../../account/user-account.service';
import { ApiService } from '../../core/api.service';
import { SETTINGS } from '../../core/settings';
import { SportDefinitionsService } from '../../core/sports/sport-definitions.service';
import { sportInAddress } from '../../core/sports/sport-in-address';
import { type ForumPart, SearchService } from '../../search/search.service';
import type { ContentItem } from '../../viewer/content-item';
import { type AnswerThread, isSupport } from '../answer-thread';
import { AnswersHomeService, HELP_CENTRE } from './answers-home.service';

/**
 * What an address of this section can name: an index in the search results, a question's page, or a
 * thread's id.
 */
export interface AnswersParams {
  index?: string;
  sportFolder?: string;
  answerCat?: string;
  fileName?: string;
  threadId?: string;
  /** Id of the answer to scroll to. */
  message?: string;
}

/** A question that opens at one of its answers. */
export interface ThreadSlide extends ContentItem<AnswerThread> {
  message?: number;
}

export interface OpenedThreads {
  content: ThreadSlide[];
  index: number;
}

const opened = (threads: AnswerThread[], index = 0): OpenedThreads => ({
  content: threads.map((content) => ({ contentType: 'QUESTION', content })),
  index: threads[index] ? index : 0,
});

/** Loads the question that an address names, with its neighbours if it is in a list. */
@Service()
export class OpenedThreadsService {
  private readonly account = inject(UserAccountService);
  private readonly api = inject(ApiService);
  private readonly choice = inject(SportChoiceService);
  private readonly lists = inject(AnswersHomeService);
  private readonly searches = inject(SearchService);
  private readonly server = inject(SETTINGS).productionServer;
  private readonly sports = inject(SportDefinitionsService);

  /**
   * Emits the id of a thread that is already open when the user comes to it again, and the answer to
   * scroll to.
   */
  readonly revisited = new Subject<{ threadId: number; message?: number }>();

  /**
   * Resolves to nothing if the question doesn't exist any more; rejects if the request fails. The
   * sport changes to that of the question, while `isWanted` returns true.
   */
  async find(
    params: AnswersParams,
    part: ForumPart,
    isWanted: () => boolean,
  ): Promise<OpenedThreads | undefined> {
    const found = await this.findAll(params, part, isWanted);
    const item = found?.content[found.index];
    if (item && params.message) item.message = Number(params.message);
    return found;
  }

  private async findAll(
    params: AnswersParams,
    part: ForumPart,
    isWanted: () => boolean,
  ): Promise<OpenedThreads | undefined> {
    const { answerCat, fileName, index, sportFolder = '', threadId } = params;
    if (index !== undefined) {
      const { answerResults = [] } = await firstValueFrom(this.searches.forumSearches[part]);
      const threads = answerResults.flatMap(({ data }) => data ?? []);
      return threads.length ? opened(threads, Number(index)) : undefined;
    }
    if (threadId) return this.read({ tId: threadId }, isWanted);
    const page = `${sportFolder}/${answerCat}/${fileName}`;
    const forum = await this.enterForum(sportFolder, isWanted);
    const found = forum && (await this.lists.getAnswerInList(page, forum));
    if (found) return opened(found.list, found.currentIndex);
    return this.read({ pn: `/drills/answers/${page}` }, isWanted);
  }

  private async read(
    query: { pn: string } | { tId: string },
    isWanted: () => boolean,
  ): Promise<OpenedThreads | undefined> {
    const address = `${this.server}/drills/OpenQuestion.do`;
    const request = this.api.getKv<AnswerThread>(address, { ...query, dec: 'none' });
    const thread = await firstValueFrom(request).catch((error: HttpErrorResponse) => {
      if (error.status === 404) return undefined;
      throw error;
    });
    if (!thread?.threadId) return undefined;
    if (thread.sportName) await this.enterForum(thread.sportName, isWanted);
    return opened([thread]);
  }

  /**
   * Switches to the sport of a question, and returns the name of its forum. The help centre has no
   * sport, so the current one stays.
   */
  private async enterForum(name: string, isWanted: () => boolean): Promise<string | undefined> {
    if (isSupport({ sportName: name })) return HELP_CENTRE;
    await firstValueFrom(this.sports.didLoad.pipe(filter(Boolean)));
    const sport = sportInAddress(this.sports, name);
    const current = await firstValueFrom(this.account.sportService.currentSport);
    if (sport && sport.sportCodeId !== current.sportCodeId && isWanted()) {
      await this.choice.setSport(sport.sportCodeId);
    }
    return sport?.sportNameHypenated;
  }
}
