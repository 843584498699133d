import { inject, Service } from '@angular/core';
import { BehaviorSubject, filter, fromEvent, merge, type Observable, switchMap } from 'rxjs';
import { UserAccountService } from '../account/user-account.service';
import type { UserDetails } from '../account/user-details';
import { isPupil, firstSignedInUser, ownerOf } from '../account/user-record';
import { withTabLock } from '../core/device/tabs';
import { draftStorage } from '../core/draft-storage';
import { GeneralUtilsService } from '../core/general-utils.service';
import { isUnderDialog } from '../core/ionic/layers';
import { CustomPracticeBean } from '../core/records/custom-practice';
import { InteractionType } from '../core/records/enums';
import { SportDefinitionsService } from '../core/sports/sport-definitions.service';
import { StorageService } from '../core/storage.service';
import { sleep, unhurried } from '../core/timing';
import { ToastService } from '../core/toast.service';
import { TrendingService } from '../core/trending.service';
import { FoldersService } from '../folders/folders.service';
import type { FolderPlan } from '../folders/session-folder';
import { RightBarService } from '../frame/right-bar.service';
import { diagramTitle } from '../plan/diagram-picture';
import type { PracticeVariantBean } from '../plan/practice-variant';
import { type DrillSummary, practiceVariantFromDrill } from '../plan/practice-variant-from-drill';
import {
  type IClipboardSession,
  type SessionEntityBean,
  SessionPracticeBean,
} from '../plan/session-plan';
import { SavedPlanService } from '../planner/saved-plan.service';
import { withAllFields } from '../plans/plan-record.service';
import { announce } from '../ui/announce';
import { clipboardIdIn, idsOf } from './clipboard-entries';
import { ClipboardKeeper } from './clipboard-keeper';
import { ClipboardServer } from './clipboard-server';

/** Fields of a sketch that are cleared when it is added to the clipboard. */
const CLEARED_FIELDS = {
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
const SHOW_DELAY_MS = 500;

/**
 * The signed-in user's clipboard: drills and sketches picked while browsing. Every change is saved
 * on the server.
 */
@Service()
export class ClipboardService {
  private readonly account = inject(UserAccountService);
  private readonly sports = inject(SportDefinitionsService);
  private readonly utils = inject(GeneralUtilsService);
  private readonly folders = inject(FoldersService);
  private readonly rightBar = inject(RightBarService);
  private readonly trending = inject(TrendingService);
  private readonly toasts = inject(ToastService);
  private readonly server = inject(ClipboardServer);
  private readonly storage = inject(StorageService);
  private readonly plans = inject(SavedPlanService);

  private readonly keepers = new BehaviorSubject(this.keeperFor({}));
  private initClipboardOnce = false;

  private keeperFor(record: UserDetails): ClipboardKeeper {
    const { server, storage } = this;
    const { user, userProfile } = record;
    const flags = { userClipboard: true, clearUserClipboard: isPupil(record) || undefined };
    return new ClipboardKeeper(ownerOf(record), {
      storage,
      draftStorage,
      withTabLock,
      server: {
        currentId: () => server.currentId(Number(user?.userAccountId)),
        open: (id) => server.open(id),
        save: (record, isCurrent) => {
          const { userProfileId = record.userProfileId } = userProfile ?? {};
          return server.save({ ...record, userProfileId }, isCurrent ? flags : {});
        },
        end: () => server.end(),
      },
      onRefused: () => void this.toasts.presentToast('Error Saving Clipboard'),
      onCurrent: (id) => this.account.setUserClipId(id),
      onLoaded: () => this.rightBar.updateRightBar('showClipboard'),
      onSaved: (stored) => this.showInFolder(stored),
      onPlan: (id) => void this.listPlan(id),
    });
  }

  /** Lists the clipboard among the user's plans as long as it has entries. */
  private showInFolder({ sections: _, sessionPractices, ...plan }: SessionEntityBean): void {
    if (sessionPractices.length) this.folders.updateSession(plan);
    else this.folders.pluckSession(plan);
  }

  /**
   * Lists a clipboard that was put away among the plans. If it has a picture, that shows the drills
   * from when it was made.
   */
  private async listPlan(id: number): Promise<void> {
    const plan = await this.plans.refreshLists(id);
    if (!plan?.directory) return;
    await unhurried();
    if (await this.plans.newThumbnail(withAllFields(plan))) void this.plans.refreshLists(id);
  }

  /** Loads the clipboard again when it, or a drawing on it, was changed elsewhere in the app. */
  private followFolder(): void {
    const isPresent = ({ sessionEntityId }: FolderPlan) =>
      Number(sessionEntityId) === this.keeper.clipboard.value?.sessionEntityId;
    const isRenamed = ({ title }: FolderPlan) => title !== this.keeper.clipboard.value?.title;
    merge(this.folders.changedPlans.pipe(filter(isRenamed)), this.folders.removedPlans)
      .pipe(filter(isPresent))
      .subscribe(() => this.refresh());
    this.folders.changedMedia.subscribe(({ customPracticeId: id }) => {
      const { sessionPractices = [] } = this.keeper.clipboard.value ?? {};
      if (sessionPractices.some((one) => one.customPractice?.customPracticeId === id))
        this.refresh();
    });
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

  /** Emits whether the clipboard could not be loaded, so that its contents are unknown. */
  isUnread(): Observable<boolean> {
    return this.keepers.pipe(switchMap((keeper) => keeper.isUnread));
  }

  initClipboard(): void {
    if (this.initClipboardOnce) return;
    this.initClipboardOnce = true;
    this.followFolder();
    const returns = fromEvent(document, 'visibilitychange').pipe(filter(() => !document.hidden));
    // A phone that wakes up may not be online yet.
    merge(returns, fromEvent(window, 'online'), this.storage.isBack).subscribe(() =>
      this.refresh(),
    );
    this.account.signingOut.subscribe((waitFor) => waitFor(this.keeper.finish()));
    this.account.loggedInUser
      .pipe(firstSignedInUser())
      .subscribe((user) => this.keepers.next(this.keeperFor(user)));
    this.account.loggedInUser.subscribe((user) => {
      if (user.user) this.keeper.follow(clipboardIdIn(user));
    });
  }

  /** Loads changes made on other devices. */
  refresh(): void {
    this.keeper.refresh();
  }

  async addDrillToClipboard(drill: DrillSummary | PracticeVariantBean): Promise<true> {
    const practiceVariant = this.practiceVariantFromIDrill(drill);
    const { sportCodeId } = practiceVariant.practice.sportDetail;
    // Don't wait for the panel to open, because the page may be closed before.
    this.add(sportCodeId, {
      practiceVariant,
      tidyDescription: this.utils.tidyDescription(drill as DrillSummary),
    });
    await sleep(SHOW_DELAY_MS);
    this.show();
    this.trending.record(sportCodeId, practiceVariant.practiceVariantId, 'DRILL', ADDED);
    return true;
  }

  async addSketchToClipboard(sketch: CustomPracticeBean): Promise<true> {
    this.add(sketch.sportCodeId, {
      customPractice: Object.assign(new CustomPracticeBean(), sketch, CLEARED_FIELDS),
      tidyDescription: this.utils.tidyDescription(sketch),
    });
    this.show();
    await sleep(SHOW_DELAY_MS);
    if (!sketch.privateContent) {
      const { sportCodeId, customPracticeId } = sketch;
      this.trending.record(sportCodeId, customPracticeId, 'COMMUNITY_DRILL', ADDED);
    }
    return true;
  }

  /** Opens the clipboard, unless a dialog would cover it. */
  private show(): void {
    if (isUnderDialog()) return;
    this.rightBar.updateRightBar('openClipboard');
  }

  practiceVariantFromIDrill(drill: DrillSummary | PracticeVariantBean): PracticeVariantBean {
    return practiceVariantFromDrill(drill, this.sports);
  }

  private add(sportCodeId: number, content: Partial<SessionPracticeBean>): void {
    this.initClipboard();
    const { user } = this.account.currentUser();
    const id = Number(user?.userAccountId ?? -1);
    const sessionFolderId = Number(user?.psfId ?? -1);
    const owner = { authorId: id, ownerId: id, sessionType: 1, sessionFolderId, pricingTier: -1 };
    const texts = { title: '', adjustment: '', externalFile: '', externalFileType: '' };
    const marks = { modified: true, row: Math.random() };
    const entry = Object.assign(new SessionPracticeBean(), texts, content, marks);
    void this.keeper.do('pick', entry, { ...owner, sportCodeId });
    announce(`${diagramTitle(entry)} added to the clipboard`);
  }

  async deleteSP(entry: SessionPracticeBean): Promise<true> {
    void this.keeper.do('takeOut', idsOf(entry));
    return true;
  }

  /** Sorts the clipboard like the given entries. */
  arrange(entries: readonly SessionPracticeBean[]): Promise<boolean> {
    return this.keeper.do('arrange', entries.map(idsOf));
  }

  /** Stores a new title on this device; the next save sends it to the server. */
  rename(title: string): void {
    void this.keeper.note(['rename', title]);
  }

  /** Saves all changes. Resolves to whether the server has everything now. */
  doSaveClipboard(): Promise<boolean> {
    return this.keeper.saveAll();
  }

  /** Starts a new, empty clipboard. The old one stays as a plan if it has entries. */
  clear(): void {
    void this.keeper.do('putAway');
  }

  /**
   * Starts a new clipboard if the current one was saved in the plan editor, which made it a plan.
   */
  ifEditedInPlannerClear(seId: number): void {
    if (this.keeper.clipboard.value?.sessionEntityId !== seId) return;
    void this.keeper.do('leaveToPlanner');
  }
}
