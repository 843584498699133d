import { inject, Injector, runInInjectionContext, Service } from '@angular/core';
import { BehaviorSubject, type Observable, switchMap } from 'rxjs';
import { UserAccountService } from '../account/user-account.service';
import type { UserDetails } from '../account/user-details';
import { GeneralUtilsService } from '../core/general-utils.service';
import { pause } from '../core/pause';
import { SportDefinitionsService } from '../core/sports/sport-definitions.service';
import { FabService } from '../ui/fab.service';
import { RightBarService } from '../frame/right-bar.service';
import { InteractionType } from '../core/records/enums';
import { TrendingService } from '../core/trending.service';
import { ownerOf } from './clipboard-entries';
import { beginning, ClipboardKeeper } from './clipboard-keeper';
import { CustomPracticeBean } from '../core/records/custom-practice';
import type { PracticeVariantBean } from './practice-variant';
import { type DrillSummary, practiceVariantFromDrill } from './practice-variant-from-drill';
import { IClipboardSession, SessionPracticeBean } from './session-plan';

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

/**
 * The clipboard of whoever is signed in: the drills and sketches that a coach picks while browsing,
 * kept on the server after every change.
 */
@Service()
export class ClipboardService {
  private readonly account = inject(UserAccountService);
  private readonly sports = inject(SportDefinitionsService);
  private readonly utils = inject(GeneralUtilsService);
  private readonly fab = inject(FabService);
  private readonly rightBar = inject(RightBarService);
  private readonly trending = inject(TrendingService);
  private readonly injector = inject(Injector);

  private readonly keepers = new BehaviorSubject(this.keeperFor({}));
  private initClipboardOnce = false;

  private keeperFor(user: UserDetails): ClipboardKeeper {
    return runInInjectionContext(this.injector, () => new ClipboardKeeper(user));
  }

  /** Only this device forgets: the clipboard itself lasts on the server. */
  private handOver(user: UserDetails): void {
    const next = this.keeperFor(user);
    if (this.keeper.clipboard.value) next.clipboard.next(new IClipboardSession());
    this.keepers.next(next);
  }

  private get keeper(): ClipboardKeeper {
    return this.keepers.value;
  }

  getClipboard(): Observable<IClipboardSession | undefined> {
    this.initClipboard();
    return this.keepers.pipe(switchMap((keeper) => keeper.clipboard));
  }

  getClipSaving(): Observable<boolean | undefined> {
    return this.keepers.pipe(switchMap((keeper) => keeper.saving));
  }

  initClipboard(): void {
    if (this.initClipboardOnce) return;
    this.initClipboardOnce = true;
    this.account.signingOut.subscribe((waitFor) => {
      if (waitFor) waitFor(this.keeper.finish());
      else this.keeper.stop();
      this.handOver({});
    });
    this.account.loggedInUser.subscribe((user) => {
      if (ownerOf(user) !== this.keeper.owner) {
        this.keeper.stop();
        this.handOver(user);
      }
      if (user.user) this.keeper.follow(user);
    });
  }

  /** Looks whether another device has changed the clipboard meanwhile. */
  refresh(): void {
    this.keeper.refresh();
  }

  async loadClipboard(clipId: number): Promise<boolean> {
    return this.keeper.load(clipId);
  }

  async addDrillToClipboard(drill: DrillSummary | PracticeVariantBean): Promise<true> {
    await pause(PAUSE);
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
    await pause(PAUSE);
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
    const record = this.keeper.clipboard.value ?? new IClipboardSession();
    if (!(record.sportCodeId > 0)) this.begin(record, sportCodeId);
    const entries = record.sessionPractices ?? [];
    const texts = { title: '', adjustment: '', externalFile: '', externalFileType: '' };
    const place = { orderIndex: entries.length, modified: true, row: Math.random() };
    const entry = Object.assign(new SessionPracticeBean(), texts, content, place);
    void this.doSaveClipboard({ ...record, sessionPractices: [...entries, entry] });
  }

  /** The first entry makes the record a clipboard of its user. */
  private begin(record: IClipboardSession, sportCodeId: number): void {
    const { user } = this.account.currentUser();
    const id = Number(user?.userAccountId ?? -1);
    Object.assign(record, {
      authorId: id,
      ownerId: id,
      sessionType: 1,
      sessionFolderId: Number(user?.psfId ?? -1),
      pricingTier: -1,
      sportCodeId,
      ...beginning(),
    });
  }

  async deleteSP(entry: SessionPracticeBean): Promise<true> {
    const record = this.keeper.clipboard.value;
    const entries = record?.sessionPractices ?? [];
    const index = entries.indexOf(entry);
    if (record && index >= 0) {
      const changed = entries.map((one, place) => {
        if (place < index) return one;
        return place === index
          ? { ...one, deleted: true, modified: true }
          : { ...one, orderIndex: place - 1 };
      });
      void this.doSaveClipboard({ ...record, sessionPractices: changed });
    }
    return true;
  }

  /** Saves the current record, or the given one in its place; true once the server has it all. */
  doSaveClipboard(record?: IClipboardSession): Promise<boolean> {
    if (record) this.keeper.publish(record);
    return this.keeper.save();
  }

  cleanSessionPractices(record: IClipboardSession): IClipboardSession {
    return this.keeper.prepared(record);
  }

  /** Starts a new, empty clipboard; the old one stays a plan of the user if it holds anything. */
  clear(): void {
    this.keeper.clear();
  }

  ifEditedInPlannerClear(seId: number): void {
    if (this.keeper.clipboard.value?.sessionEntityId === seId) this.clear();
  }
}
