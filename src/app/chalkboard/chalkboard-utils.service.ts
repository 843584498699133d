import { inject, Injector, Service } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { filter, firstValueFrom } from 'rxjs';
import { UserAccountService } from '../account/user-account.service';
import type { UserDetails } from '../account/user-details';
import { CreateMenuService } from '../answers/create-menu.service';
import { AnalyticsService } from '../core/analytics.service';
import type { CustomPracticeBean } from '../core/records/custom-practice';
import type { Sport } from '../core/sports/sport-definition';
import { FoldersService } from '../folders/folders.service';
import { FabService } from '../ui/fab.service';
import { ChalkBoardService } from './chalk-board.service';
import type { ChalkBoardUserParams } from './editor/open-drawing';
import { StoredDrawingService } from './keeping/stored-drawing.service';

type Outcome = CustomPracticeBean | undefined | false;

const PHONE_WIDTH = 768;

/** Every way into the chalkboard; folders and the floating menu follow what is done in it. */
@Service()
export class ChalkboardUtilsService {
  private readonly account = inject(UserAccountService);
  private readonly analytics = inject(AnalyticsService);
  private readonly board = inject(ChalkBoardService);
  private readonly createMenu = inject(CreateMenuService);
  private readonly fab = inject(FabService);
  private readonly folders = inject(FoldersService);
  private readonly injector = inject(Injector);
  private readonly nav = inject(NavController);
  private readonly stored = inject(StoredDrawingService);
  /** Drawings that are open or on their way: a second tap must not open them twice. */
  private readonly open = new Map<number, Promise<Outcome>>();

  /** Begins a drawing; its record once it was saved. */
  async newChalkboard(sport: Sport, user: UserDetails): Promise<CustomPracticeBean | undefined> {
    return this.withoutFab(async () => {
      const { sportCodeId = 0, sportName = '' } = sport;
      const params = paramsOf(user);
      const closed = await this.board.chooseTemplate(sportCodeId, sportName, params);
      const record = closed ? closed.data : undefined;
      if (record?.modified && record.customPracticeId > 0) this.folders.updateMedia(record);
      return record;
    });
  }

  /**
   * Opens a stored drawing. The record as the editor left it; nothing when nothing was done, false
   * when the drawing could not be opened.
   */
  loadChalkboard(customPracticeId: number): Promise<Outcome> {
    let outcome = this.open.get(customPracticeId);
    if (!outcome) {
      outcome = this.withoutFab(() => this.edit(customPracticeId));
      this.open.set(customPracticeId, outcome);
      void outcome.finally(() => this.open.delete(customPracticeId));
    }
    return outcome;
  }

  private async edit(id: number): Promise<Outcome> {
    const signedIn = this.account.loggedInUser.pipe(filter(({ user }) => !!user));
    const params = paramsOf(await firstValueFrom(signedIn));
    const stored = await this.stored.read(id);
    if (!stored) return false;
    const { document, modified, record, sport } = stored;
    const { sportCodeId, sportName } = sport;
    const closed = await this.board.loadCanvasImageResponse(
      document,
      id,
      sportCodeId,
      sportName,
      record,
      params,
    );
    if (!closed) return false;
    if (closed.data && closed.data.modified !== modified) this.folders.updateMedia(closed.data);
    return closed.data;
  }

  /** The menu of all that can be made, and what follows from the choice. */
  async openCreateOptions(
    sport: Sport | undefined,
    user: UserDetails,
    hideAnim?: boolean,
  ): Promise<void> {
    const choice = await this.createMenu.open(sport, hideAnim);
    if (choice === 'animator' && sport) await this.newAnimation(sport, user);
    else if (choice === 'chalkboard') await this.newDrawing(sport, user);
  }

  private async newAnimation(sport: Sport, user: UserDetails): Promise<void> {
    const { AnimatorService } = await import('../sketches/animator/animator.service');
    await this.injector.get(AnimatorService).newAnimator(sport, user);
    this.analytics.logEvent('selected_animation');
  }

  private async newDrawing(sport: Sport | undefined, user: UserDetails): Promise<void> {
    this.analytics.logEvent('selected_sketch');
    const record = sport && (await this.newChalkboard(sport, user));
    if (!record || record.customPracticeId < 0) return;
    const { customPracticeId, sessionFolderId } = record;
    await this.nav.navigateForward(`/app/folders/${sessionFolderId}/${customPracticeId}`);
    this.analytics.logEvent('created_sketch');
    if (innerWidth < PHONE_WIDTH) this.analytics.logEvent('created_sketch_onMobile');
  }

  private async withoutFab<T>(work: () => Promise<T>): Promise<T> {
    this.fab.setVisilibility('hidden');
    try {
      return await work();
    } finally {
      this.fab.setVisilibility('visible');
    }
  }
}

function paramsOf({ user, userProfile }: UserDetails): ChalkBoardUserParams {
  return {
    userAccountId: user?.userAccountId,
    psfId: user?.psfId,
    ...(user?.isStudentUser && { userProfileId: userProfile?.userProfileId }),
  };
}
