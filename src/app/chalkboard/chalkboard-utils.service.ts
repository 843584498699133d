/*
 * Takes a drawing from the request to the closed editor, and from there to the folders. A new
 * drawing goes through the template dialog; a stored one is read under a loading overlay and then
 * opened with its own sport and record. Either way the folders are updated only if the returned
 * record shows a save. For stored drawings undefined and false mean different things, so callers
 * must not test merely for a falsy result.
 */
import { inject, Service } from '@angular/core';
import { filter, firstValueFrom } from 'rxjs';
import { UserAccountService } from '../account/user-account.service';
import type { UserDetails } from '../account/user-details';
import { pupilIdOf } from '../account/user-record';
import { LoadingOverlayService } from '../core/loading-overlay.service';
import type { CustomPracticeBean } from '../core/records/custom-practice';
import { shareRunningCall } from '../core/share-running-call';
import type { Sport } from '../core/sports/sport-definition';
import { ToastService } from '../core/toast.service';
import { FoldersService } from '../folders/folders.service';
import { ChalkBoardService } from './chalk-board.service';
import type { ChalkBoardUserParams } from './editor/open-drawing';
import { StoredDrawingService } from './keeping/stored-drawing.service';

const NO_TEMPLATE = 'error opening CP : no template found';
const NO_RECORD =
  'Unfortunately there was an error during\nhe last chalkboard process that could not be completed at this time.';

/** Opens the chalkboard for other sections, and updates the folders after a save. */
@Service()
export class ChalkboardUtilsService {
  private readonly account = inject(UserAccountService);
  private readonly board = inject(ChalkBoardService);
  private readonly folders = inject(FoldersService);
  private readonly loading = inject(LoadingOverlayService);
  private readonly stored = inject(StoredDrawingService);
  private readonly toasts = inject(ToastService);

  /** Begins a new drawing. Resolves to its record if it was saved. */
  async newChalkboard(sport: Sport, user: UserDetails): Promise<CustomPracticeBean | undefined> {
    const { sportCodeId = 0, sportName = '' } = sport;
    const params = paramsOf(user);
    const closed = await this.board.chooseTemplate(sportCodeId, sportName, params);
    const record = closed ? closed.data : undefined;
    // New drawings are opened under the id -1, so a positive id is needed besides `modified`
    // before the record goes to the folders.
    if (record?.modified && record.customPracticeId > 0) this.folders.updateMedia(record);
    return record;
  }

  /**
   * Opens a stored drawing. Resolves to its record when the editor closes, to nothing if nothing
   * was changed or the user has cancelled, and to false if the drawing could not be opened.
   */
  readonly loadChalkboard = shareRunningCall(
    (customPracticeId: number) => this.edit(customPracticeId),
    (customPracticeId) => customPracticeId,
  );

  private async edit(id: number): Promise<CustomPracticeBean | undefined | false> {
    // Skips account values without a user, so a call made before sign-in waits. If the stream
    // completes without a user, `firstValueFrom` rejects.
    const signedIn = this.account.loggedInUser.pipe(filter(({ user }) => !!user));
    const params = paramsOf(await firstValueFrom(signedIn));
    // One overlay covers both the read and the loading of the editor's code. `ChalkBoardService`
    // imports the same module later and then gets it without a second download. A read that
    // returns an error string skips the import.
    const stored = await this.loading.duringUnlessLeft(async () => {
      const drawing = await this.stored.read(id);
      // Loaded here, so that the user can still cancel.
      if (typeof drawing === 'object') await import('./editor/chalk-board.component');
      return drawing;
    });
    // Must come before the error cases: whoever has left gets neither a message nor the editor.
    if (stored === 'left') return undefined;
    if (stored === 'no template') {
      void this.toasts.presentToastWithOptions(NO_TEMPLATE, '', undefined, 5000);
    } else if (stored === 'no record') {
      void this.toasts.presentToast(NO_RECORD);
    }
    // Both error strings end here after their message; only an object has a drawing to open.
    if (typeof stored !== 'object') return false;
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
    // Nothing comes back if the editor was not opened for lack of a template. A closed editor
    // gives an object, even when nothing was changed.
    if (!closed) return false;
    // Compares with the value read before editing. If it is the same, the folders stay as they
    // are, but the record is still returned.
    if (closed.data && closed.data.modified !== modified) this.folders.updateMedia(closed.data);
    return closed.data;
  }
}

/**
 * A record without a user gives undefined ids instead of throwing.
 */
function paramsOf(record: UserDetails): ChalkBoardUserParams {
  const { userAccountId, psfId } = record.user ?? {};
  return { userAccountId, psfId, userProfileId: pupilIdOf(record) };
}
