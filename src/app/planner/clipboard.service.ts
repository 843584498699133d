import { inject, Service } from '@angular/core';
import { DateTime } from 'luxon';
import { BehaviorSubject, firstValueFrom, type Observable } from 'rxjs';
import { UserAccountService } from '../account/user-account.service';
import type { UserDetails } from '../account/user-details';
import { ApiService } from '../core/api.service';
import { GeneralUtilsService } from '../core/general-utils.service';
import { SportDefinitionsService } from '../core/sports/sport-definitions.service';
import { ToastService } from '../core/toast.service';
import { FabService } from '../frame/fab.service';
import { RightBarService } from '../frame/right-bar.service';
import { InteractionType } from '../frame/shared/enums';
import { TrendingService } from '../frame/shared/trending.service';
import { mergeEntries, settle } from './clipboard-entries';
import { CustomPracticeBean } from './custom-practice';
import { encodePlan, prepareEntry, readSavedPlan } from './plan-wire';
import type { PracticeVariantBean } from './practice-variant';
import { type DrillSummary, practiceVariantFromDrill } from './practice-variant-from-drill';
import { IClipboardSession, type SessionEntityBean, SessionPracticeBean } from './session-plan';

/** What a sketch loses when it joins the clipboard: its own workings. */
const EMPTIED = {
  ...Object.fromEntries(
    'equipment categoryPageHref template setup progression comments externalId imageSourceBw swfSource xmlSource svgSource videoSource mimeType'
      .split(' ')
      .map((name) => [name, '']),
  ),
  language: null,
  sportDetail: null,
  sportCategoryDetail: null,
  privateContent: false,
};

const ADDED = InteractionType.addedDrillToClipboard;
const PAUSE = 500;
/** After a save that brought no answer. */
const RETRY = 10_000;

/**
 * Owns the clipboard: the drills and sketches that a coach picks while browsing, kept on the server
 * after every change. One save runs at a time; what changes meanwhile is saved after it.
 */
@Service()
export class ClipboardService {
  private readonly api = inject(ApiService);
  private readonly account = inject(UserAccountService);
  private readonly sports = inject(SportDefinitionsService);
  private readonly utils = inject(GeneralUtilsService);
  private readonly toasts = inject(ToastService);
  private readonly fab = inject(FabService);
  private readonly rightBar = inject(RightBarService);
  private readonly trending = inject(TrendingService);

  private readonly clipboard = new BehaviorSubject<IClipboardSession | undefined>(undefined);
  private readonly saving = new BehaviorSubject<boolean | undefined>(undefined);
  private initClipboardOnce = false;
  /** The user's stored clipboard while it is not here yet; every save waits for it. */
  private awaited: number | undefined;
  private loading: Promise<boolean> | undefined;
  private retry: ReturnType<typeof setTimeout> | undefined;
  /** Counts the changes that a save must bring to the server. */
  private changes = 0;
  private running: Promise<boolean> | undefined;
  /** Counts the clipboards that were emptied: a reply for an earlier one comes too late. */
  private clears = 0;
  /** The last request that changes the stored clipboard; the next one waits for it. */
  private turn: Promise<unknown> = Promise.resolve();
  /** A save failed without word from the server: it may have stored the entries all the same. */
  private outcomeUnknown = false;
  /** Whose clipboard is held, the account and the pupil in a shared one; replies for others come too late. */
  private owner = '';
  /** Clipboards that this user has emptied or turned into plans. */
  private readonly left = new Set<number>();

  getClipboard(): Observable<IClipboardSession | undefined> {
    if (!this.clipboard.value) this.initClipboard();
    return this.clipboard.asObservable();
  }

  getClipSaving(): Observable<boolean | undefined> {
    return this.saving.asObservable();
  }

  initClipboard(): void {
    if (this.initClipboardOnce) return;
    this.initClipboardOnce = true;
    this.account.loggedInUser.subscribe((record) => this.followUser(record));
  }

  private followUser({ user, userProfile }: UserDetails): void {
    const owner = `${user?.userAccountId} ${userProfile?.userProfileId}`;
    if (owner !== this.owner) {
      this.owner = owner;
      this.left.clear();
      this.outcomeUnknown = false;
      this.awaited = undefined;
      this.loading = undefined;
      clearTimeout(this.retry);
      // Only this device forgets: the clipboard itself lasts on the server.
      if (this.clipboard.value) this.clipboard.next(new IClipboardSession());
    }
    if (!user) return;
    const id = Number(user.isStudentUser ? userProfile?.clipboardId : user.clipboardId) || 0;
    const held = this.clipboard.value?.sessionEntityId ?? -1;
    if (id <= 0 && !user.isStudentUser) this.forgetFormer(held);
    if (id <= 0 || id === held || this.left.has(id)) return;
    this.awaited = id;
    void this.ensureLoaded();
  }

  /** The user record that this device remembered may name a clipboard that was emptied elsewhere. */
  private forgetFormer(held: number): void {
    this.awaited = undefined;
    if (held > 0 && !this.changes) this.publish(new IClipboardSession());
  }

  /** False while the server gives no answer. */
  private async ensureLoaded(): Promise<boolean> {
    while (this.awaited) {
      this.loading ??= this.loadClipboard(this.awaited).finally(() => (this.loading = undefined));
      if (!(await this.loading)) return false;
    }
    return true;
  }

  async loadClipboard(clipId: number): Promise<boolean> {
    const { owner } = this;
    this.awaited = clipId;
    const params = `seId=${clipId}&includeRatings=false&dec=none`;
    const request = this.api.getKvText('drills/Planner/Open.do', params, -1, true);
    const reply = await firstValueFrom(request).catch(() => undefined);
    if (owner !== this.owner || this.awaited !== clipId) return true;
    if (reply === undefined) return false;
    this.awaited = undefined;
    const stored = readSavedPlan(reply);
    if (!stored) return true;
    if (stored.template) {
      const picked = this.clipboard.value;
      this.left.add(clipId);
      this.clear();
      // What was picked before the answer came begins the new one.
      if (picked && picked.sessionEntityId <= 0) void this.doSaveClipboard(picked);
      return true;
    }
    const waiting = this.clipboard.value?.sessionPractices ?? [];
    const entries = mergeEntries(waiting, this.withTexts(stored.sessionPractices ?? []));
    const lists = { headerFields: [], sections: [], keywords: [], sessionPractices: entries };
    this.publish(Object.assign(new IClipboardSession(), stored, lists));
    if (entries.length) this.rightBar.updateRightBar('openClipboard');
    return true;
  }

  async addDrillToClipboard(drill: DrillSummary | PracticeVariantBean): Promise<true> {
    await pause();
    if (innerWidth < 768) this.fab.setVisilibility('hidden');
    this.rightBar.updateRightBar('openClipboard');
    const practiceVariant = this.practiceVariantFromIDrill(drill);
    const { sportCodeId } = practiceVariant.practice.sportDetail;
    this.addEntry(sportCodeId, {
      practiceVariant,
      tidyDescription: this.utils.tidyDescription(drill as DrillSummary),
    });
    this.trending.record(sportCodeId, practiceVariant.practiceVariantId, 'DRILL', ADDED);
    return true;
  }

  async addSketchToClipboard(sketch: CustomPracticeBean): Promise<true> {
    this.rightBar.updateRightBar('openClipboard');
    await pause();
    this.addEntry(sketch.sportCodeId, {
      customPractice: Object.assign(new CustomPracticeBean(), sketch, EMPTIED),
      tidyDescription: this.utils.tidyDescription(sketch),
    });
    if (!sketch.privateContent) {
      const { sportCodeId, customPracticeId } = sketch;
      this.trending.record(sportCodeId, customPracticeId, 'COMMUNITY_DRILL', ADDED);
    }
    return true;
  }

  practiceVariantFromIDrill(drill: DrillSummary | PracticeVariantBean): PracticeVariantBean {
    return practiceVariantFromDrill(drill, this.sports);
  }

  private addEntry(sportCodeId: number, content: Partial<SessionPracticeBean>): void {
    this.initClipboard();
    const record = this.clipboard.value ?? new IClipboardSession();
    if (!(record.sportCodeId > 0)) this.begin(record, sportCodeId);
    const entries = record.sessionPractices ?? [];
    const texts = { title: '', adjustment: '', externalFile: '', externalFileType: '' };
    const place = { orderIndex: entries.length, modified: true };
    const entry = Object.assign(new SessionPracticeBean(), texts, content, place);
    this.publish({ ...record, sessionPractices: [...entries, entry] });
    void this.doSaveClipboard();
  }

  /** The first entry makes the record a clipboard of its user. */
  private begin(record: IClipboardSession, sportCodeId: number): void {
    const { user } = this.account.currentUser();
    const id = Number(user?.userAccountId ?? -1);
    const today = DateTime.local();
    Object.assign(record, {
      authorId: id,
      ownerId: id,
      sessionType: 1,
      sessionFolderId: Number(user?.psfId ?? -1),
      pricingTier: -1,
      sportCodeId,
      date: today.toFormat('dd/MM/yyyy'),
      title: `Clipboard ${today.toFormat('dd/MM')}`,
    });
  }

  async deleteSP(entry: SessionPracticeBean): Promise<true> {
    const record = this.clipboard.value;
    const entries = record?.sessionPractices ?? [];
    const index = entries.indexOf(entry);
    if (record && index >= 0) {
      const changed = entries.map((one, place) => {
        if (place < index) return one;
        return place === index
          ? { ...one, deleted: true, modified: true }
          : { ...one, orderIndex: place - 1 };
      });
      this.publish({ ...record, sessionPractices: changed });
      void this.doSaveClipboard();
    }
    return true;
  }

  /** Saves the current record, or the given one in its place; true once the server has it all. */
  doSaveClipboard(record?: IClipboardSession): Promise<boolean> {
    if (record) this.publish(record);
    if (!this.clipboard.value || this.clipboard.value.authorId === -1)
      return Promise.resolve(false);
    this.changes++;
    this.running ??= this.saveAll().finally(() => (this.running = undefined));
    return this.running;
  }

  private async saveAll(): Promise<boolean> {
    const { owner } = this;
    clearTimeout(this.retry);
    this.saving.next(true);
    try {
      if (!(await this.ensureLoaded())) return false;
      for (;;) {
        const upTo = this.changes;
        if (this.outcomeUnknown) await this.learnOutcome();
        if (!(await this.inTurn(() => this.saveOnce(upTo))) || owner !== this.owner) return false;
        if (upTo === this.changes) return true;
      }
    } finally {
      this.saving.next(false);
      if (this.awaited || this.outcomeUnknown)
        this.retry = setTimeout(() => void this.doSaveClipboard(), RETRY);
    }
  }

  private inTurn<T>(work: () => Promise<T>): Promise<T> {
    const done = this.turn.then(work);
    this.turn = done.catch(() => undefined);
    return done;
  }

  private async saveOnce(upTo: number): Promise<boolean> {
    const record = this.clipboard.value;
    if (!record || record.authorId === -1) return false;
    const { owner, clears } = this;
    const { user, userProfile } = this.account.currentUser();
    const sent = this.cleanSessionPractices(record);
    if (userProfile?.userProfileId) sent.userProfileId = userProfile.userProfileId;
    const flags = `&userClipboard=true${user?.isStudentUser ? '&clearUserClipboard=true' : ''}`;
    const body = `planner=${encodePlan(sent)}${flags}&dec=none`;
    const request = this.api.postKvText('/drills/Planner/Save.do', '', -1, true, undefined, body);
    const reply = await firstValueFrom(request).catch(() => undefined);
    if (owner !== this.owner) return false;
    const stored = readSavedPlan(reply);
    if (clears !== this.clears) {
      if (stored) this.left.add(stored.sessionEntityId);
      return true;
    }
    if (reply?.includes('planner error')) {
      void this.toasts.presentToast('Error Saving Clipboard');
      return false;
    }
    this.outcomeUnknown = !stored;
    if (!stored) return false;
    this.takeSaved(stored, record.sessionEntityId, upTo === this.changes);
    return true;
  }

  private takeSaved(stored: SessionEntityBean, savedAs: number, isLatest: boolean): void {
    const now = this.clipboard.value;
    // Meanwhile another device's clipboard may have taken its place.
    if (!now || now.sessionEntityId !== savedAs) return;
    const merged = mergeEntries(
      now.sessionPractices,
      this.withTexts(stored.sessionPractices ?? []),
    );
    const sessionPractices = isLatest ? settle(merged) : merged;
    this.publish({ ...now, sessionEntityId: stored.sessionEntityId, sessionPractices });
    this.account.setUserClipId(stored.sessionEntityId);
  }

  /** Asks what the server made of a save that brought no answer, so that nothing is sent twice. */
  private async learnOutcome(): Promise<void> {
    const { clears } = this;
    let id = this.clipboard.value?.sessionEntityId ?? -1;
    if (id <= 0) {
      await this.account.getUserProperties(false, false);
      id = Number(this.account.currentUser().user?.clipboardId) || -1;
    }
    if (id <= 0 || this.left.has(id)) return;
    const params = `seId=${id}&includeRatings=false&dec=none`;
    const request = this.api.getKvText('drills/Planner/Open.do', params, -1, true);
    const stored = readSavedPlan(await firstValueFrom(request).catch(() => undefined));
    const now = this.clipboard.value;
    if (!stored || !now || clears !== this.clears) return;
    const sessionPractices = mergeEntries(now.sessionPractices, stored.sessionPractices ?? []);
    this.publish({ ...now, sessionEntityId: id, sessionPractices });
  }

  /** A copy for sending; the record on the screen keeps its texts. */
  cleanSessionPractices(record: IClipboardSession): IClipboardSession {
    return { ...record, sessionPractices: record.sessionPractices.map(prepareEntry) };
  }

  private withTexts(entries: SessionPracticeBean[]): SessionPracticeBean[] {
    for (const entry of entries) {
      const { practiceVariant: drill, customPractice } = entry;
      if (drill) {
        drill.description = drill.practice?.practiceDetail?.description ?? '';
        drill.coachingPoints = drill.practiceVariantDetail?.coachingPoints ?? '';
      }
      const text = drill
        ? { description: drill.description || drill.coachingPoints }
        : customPractice;
      entry.tidyDescription = text ? this.utils.tidyDescription(text) : '';
    }
    return entries;
  }

  /** Starts a new, empty clipboard; the old one stays a plan of the user if it holds anything. */
  clear(): void {
    const { clipboardId } = this.account.currentUser().user ?? {};
    for (const id of [this.clipboard.value?.sessionEntityId, clipboardId, this.awaited]) {
      if (Number(id) > 0) this.left.add(Number(id));
    }
    this.awaited = undefined;
    this.outcomeUnknown = false;
    this.clears++;
    this.publish(new IClipboardSession());
    const { owner } = this;
    void this.inTurn(async () => {
      if (owner !== this.owner) return;
      const request = this.api.getKv('/drills/ClearClipboard.do', 'dec=none', -1, false);
      await firstValueFrom(request).catch(() => undefined);
    });
  }

  ifEditedInPlannerClear(seId: number): void {
    if (this.clipboard.value?.sessionEntityId === seId) this.clear();
  }

  private publish(record: IClipboardSession): void {
    this.clipboard.next(record);
  }
}

function pause(): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, PAUSE));
}
