import { inject, Service } from '@angular/core';
import { filter, firstValueFrom } from 'rxjs';
import { UserAccountService } from '../account/user-account.service';
import type { UserDetails } from '../account/user-details';
import { pupilIdOf } from '../account/user-record';
import { LoadingOverlayService } from '../core/loading-overlay.service';
import type { CustomPracticeBean } from '../core/records/custom-practice';
import type { Sport } from '../core/sports/sport-definition';
import { FoldersService } from '../folders/folders.service';
import { ChalkBoardService } from './chalk-board.service';
import type { ChalkBoardUserParams } from './editor/open-drawing';
import { StoredDrawingService } from './keeping/stored-drawing.service';

type Outcome = CustomPracticeBean | undefined | false;

/** Opens the chalkboard for other sections, and updates the folders after a save. */
@Service()
export class ChalkboardUtilsService {
  private readonly account = inject(UserAccountService);
  private readonly board = inject(ChalkBoardService);
  private readonly folders = inject(FoldersService);
  private readonly loading = inject(LoadingOverlayService);
  private readonly stored = inject(StoredDrawingService);
  /** Drawings that are open or being loaded, so that a double tap doesn't open a drawing twice. */
  private readonly open = new Map<number, Promise<Outcome>>();

  /** Begins a new drawing. Resolves to its record if it was saved. */
  async newChalkboard(sport: Sport, user: UserDetails): Promise<CustomPracticeBean | undefined> {
    const { sportCodeId = 0, sportName = '' } = sport;
    const params = paramsOf(user);
    const closed = await this.board.chooseTemplate(sportCodeId, sportName, params);
    const record = closed ? closed.data : undefined;
    if (record?.modified && record.customPracticeId > 0) this.folders.updateMedia(record);
    return record;
  }

  /**
   * Opens a stored drawing. Resolves to its record when the editor closes, to nothing if nothing
   * was changed or the user has cancelled, and to false if the drawing could not be opened.
   */
  loadChalkboard(customPracticeId: number): Promise<Outcome> {
    let outcome = this.open.get(customPracticeId);
    if (!outcome) {
      outcome = this.edit(customPracticeId);
      this.open.set(customPracticeId, outcome);
      void outcome.finally(() => this.open.delete(customPracticeId));
    }
    return outcome;
  }

  private async edit(id: number): Promise<Outcome> {
    const signedIn = this.account.loggedInUser.pipe(filter(({ user }) => !!user));
    const params = paramsOf(await firstValueFrom(signedIn));
    const stored = await this.loading.duringUnlessLeft(async () => {
      const drawing = await this.stored.read(id);
      // Loaded here, so that the user can still cancel.
      if (drawing) await import('./editor/chalk-board.component');
      return drawing;
    });
    if (stored === 'left') return undefined;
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
}

function paramsOf(record: UserDetails): ChalkBoardUserParams {
  const { userAccountId, psfId } = record.user ?? {};
  return { userAccountId, psfId, userProfileId: pupilIdOf(record) };
}
