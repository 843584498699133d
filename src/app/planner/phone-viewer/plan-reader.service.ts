import type { HttpErrorResponse } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { UserAccountService } from '../../account/user-account.service';
import type { UserDetails } from '../../account/user-details';
import { pupilIdOf } from '../../account/user-record';
import { ApiService } from '../../core/api.service';
import { GeneralUtilsService } from '../../core/general-utils.service';
import type { SectionPracticeBean, SessionEntityBean } from '../../plan/session-plan';

/** For a clipboard, the server sends the drills separately from the plan's record. */
type Reply = SessionEntityBean & { session?: SessionEntityBean; practices?: SectionPracticeBean[] };

export interface ReadingOptions {
  currentUser?: UserDetails;
  /** The folder that the user opened the plan from. */
  fsId?: number;
  sharedSession?: boolean;
  published?: boolean;
}

/** Loads complete plans for viewing. */
@Service()
export class PlanReaderService {
  private readonly account = inject(UserAccountService);
  private readonly api = inject(ApiService);
  private readonly utils = inject(GeneralUtilsService);

  /**
   * Loads a plan, if possible from the file that the server prepares for public plans. Returns
   * "gone" if the server has no such plan for this user, and undefined if loading fails.
   */
  async read(
    id: number,
    options: ReadingOptions = {},
  ): Promise<SessionEntityBean | 'gone' | undefined> {
    const directory = this.utils.getDirectoryFromId(id);
    const jsonFile = `/cachedSessions${directory}/session-${id}.html`;
    const prepared = this.api.getKv<Reply | null>('/drills/jsonImport.jsp', {
      jsonFile,
      d: Date.now(),
    });
    try {
      const plan = (await firstValueFrom(prepared))?.session;
      if (plan?.sessionEntityId) return plan;
    } catch {
      // The file doesn't exist or could not be loaded.
    }
    return this.readLatest(id, options);
  }

  private async readLatest(id: number, options: ReadingOptions) {
    const { sharedSession = false, published = false, fsId } = options;
    const record = options.currentUser?.user ? options.currentUser : this.account.currentUser();
    const { user } = record;
    if (!user) return undefined;
    const request = this.api.getKv<Reply | null>('/drills/EditSession.do', {
      seId: id,
      OpenedSession: true,
      action: '',
      jsonOpen: true,
      includeRatings: false,
      ignoreSharedItems: !sharedSession,
      fsId,
      userProfileId: published ? undefined : pupilIdOf(record),
      lc: user.userLangCode === 'en' ? undefined : user.userLangCode,
    });
    try {
      const reply = await firstValueFrom(request);
      return reply === null ? 'gone' : planIn(reply);
    } catch (error) {
      return [403, 404].includes((error as HttpErrorResponse).status) ? 'gone' : undefined;
    }
  }
}

function planIn(reply: Reply): SessionEntityBean | undefined {
  const { session, practices } = reply;
  if (!session || !practices) return reply.sessionEntityId ? reply : undefined;
  const sections = [{ title: 'Practices', practices }] as SessionEntityBean['sections'];
  return { ...session, sections, template: 'clipboard' };
}
