import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { UserAccountService } from '../../account/user-account.service';
import type { UserDetails } from '../../account/user-details';
import { ApiService } from '../../core/api.service';
import { GeneralUtilsService } from '../../core/general-utils.service';
import type { SectionPracticeBean, SessionEntityBean } from '../../plan/session-plan';

/** A clipboard comes as its drills, beside a record without them. */
type Reply = SessionEntityBean & { session?: SessionEntityBean; practices?: SectionPracticeBean[] };

export interface ReadingOptions {
  currentUser?: UserDetails;
  /** The folder that the plan is seen in. */
  fsId?: number;
  sharedSession?: boolean;
  published?: boolean;
}

/** Reads whole plans for looking at them. */
@Service()
export class PlanReaderService {
  private readonly account = inject(UserAccountService);
  private readonly api = inject(ApiService);
  private readonly utils = inject(GeneralUtilsService);

  /** Public plans are prepared as files; nothing when there is no such plan for this user. */
  async read(id: number, options: ReadingOptions = {}): Promise<SessionEntityBean | undefined> {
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
      // It was never prepared, or did not come.
    }
    return this.readLatest(id, options);
  }

  private async readLatest(id: number, options: ReadingOptions) {
    const { sharedSession = false, published = false, fsId } = options;
    const { user, userProfile } = options.currentUser?.user
      ? options.currentUser
      : this.account.currentUser();
    if (!user) return undefined;
    const isPupil = !published && user.isStudentUser;
    const request = this.api.getKv<Reply | null>('/drills/EditSession.do', {
      seId: id,
      OpenedSession: true,
      action: '',
      jsonOpen: true,
      includeRatings: false,
      ignoreSharedItems: !sharedSession,
      fsId,
      userProfileId: isPupil ? userProfile?.userProfileId : undefined,
      lc: user.userLangCode === 'en' ? undefined : user.userLangCode,
    });
    const reply = await firstValueFrom(request).catch(() => undefined);
    return reply ? planIn(reply) : undefined;
  }
}

function planIn(reply: Reply): SessionEntityBean | undefined {
  const { session, practices } = reply;
  if (!session || !practices) return reply.sessionEntityId ? reply : undefined;
  const sections = [{ title: 'Practices', practices }] as SessionEntityBean['sections'];
  return { ...session, sections, template: 'clipboard' };
}
