/*
 * Carries out what a user picks on an item's page: copying, the explanation of who can see the
 * item, the staff menu and the two editors. Copying, the quality and the flags go through
 * `sendAndConfirm`, whose errors can tell a refusal from an unknown outcome. A copy, whether made
 * by the copy request or in the drawing editor, ends in `openCopy`, which tells the folders and
 * goes to the copy's page. The service keeps no item itself; pages learn of changes through the
 * `changed` callback or the resolved record.
 */
import { inject, Injector, Service } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { UserAccountService } from '../../account/user-account.service';
import { AlertService } from '../../core/alert.service';
import { ApiService } from '../../core/api.service';
import {
  sendAndConfirm,
  recordWith,
  ChangeFailedError,
  failureMessage,
} from '../../core/http/send-and-confirm';
import { LoadingOverlayService } from '../../core/loading-overlay.service';
import { ToastService } from '../../core/toast.service';
import { FoldersService } from '../../folders/folders.service';
import { BackNavigationService } from '../../ui/back-navigation.service';
import { OverlayService } from '../../ui/modal/overlay.service';
import type { Sketch } from '../sketch';
import { mayCopyFrom } from './copy-rights';
import type { SketchOption } from './sketch-options.component';

/** Actions of the buttons and menus on an item's page. */
@Service()
export class SketchActionsService {
  private readonly api = inject(ApiService);
  private readonly alerts = inject(AlertService);
  private readonly toasts = inject(ToastService);
  private readonly overlay = inject(LoadingOverlayService);
  private readonly folders = inject(FoldersService);
  private readonly backNavigation = inject(BackNavigationService);
  private readonly overlays = inject(OverlayService);
  private readonly account = inject(UserAccountService);
  /**
   * Gets the editors' services when they are needed, because their classes are only known after a
   * dynamic import.
   */
  private readonly injector = inject(Injector);
  private readonly texts = inject(TranslateService);

  // --- Copying ------------------------------------------------------------------------------

  /** `isVisitor`: whether somebody else's item was opened from a folder or the community. */
  async copyImage(sketch: Sketch, isOwner: boolean, isVisitor: boolean): Promise<void> {
    // An owner passes at once, and `canCopy` runs only for a visitor, so a superadmin sees its
    // notice only when the copy depends on that right.
    if (!isOwner && !(isVisitor && (await this.canCopy(sketch)))) {
      void this.toasts.presentToast("Can't copy a practice you don't own yet", 'Permission Denied');
      return;
    }
    const question = 'You want to copy this Sketch to start a new sketch?';
    if (!(await this.alerts.confirm(question, 'Copy', 'Yes', 'No'))) return;
    const query = { cpId: sketch.customPracticeId };
    const request = this.api.getKvText('/drills/ChalkBoard/Copy.do', query);
    const read = recordWith<Sketch>('customPracticeId');
    try {
      this.openCopy(await this.overlay.during(() => sendAndConfirm(request, { read })));
    } catch (error) {
      // Only a refusal is reported as missing permission. After another error the request may
      // still have worked, so the user is asked to look first.
      if (!(error instanceof ChangeFailedError && error.isRefused))
        return this.showUnconfirmed(sketch);
      void this.toasts.presentToast(
        'Sorry you do not currently have permission to copy this\n if you believe this is incorrect please contact Kestrova',
      );
    }
  }

  /**
   * The copy may exist although there was no reply, so the user should look before trying again.
   */
  private showUnconfirmed({ sessionFolderId }: Sketch): void {
    const own = this.account.currentUser().user?.psfId;
    // The set drops a duplicate: with 7 as both the item's folder and the user's own id, 7 is
    // loaded once. A missing id is skipped below.
    for (const id of new Set([sessionFolderId, own])) {
      if (id) this.folders.getFoldersGetFresh(id);
    }
    void this.alerts.say(this.texts.instant('sketch.unsureCopy'));
  }

  /**
   * Expects a copy that the server has already stored. The flags are set on the record before
   * `updateMedia`, so that the folders receive them too; the address needs both ids from the same
   * record.
   */
  private openCopy(copy: Sketch): void {
    if (copy.customType === 'UVID') void this.toasts.presentToast('UVID - not processing');
    if (copy.customType === 'AWSU') copy.waitingForTranscode = true;
    copy.owner = true;
    this.folders.updateMedia(copy);
    const address = `/app/folders/${copy.sessionFolderId}/${copy.customPracticeId}`;
    void this.backNavigation.leaveFor(address, 'forward');
  }

  private async canCopy(sketch: Sketch): Promise<boolean> {
    const visitor = this.account.currentUser();
    if (visitor.user?.superAdmin) {
      await this.alerts.say('only because you are superadmin');
      return true;
    }
    return mayCopyFrom(this.folders.getFolder, sketch, visitor);
  }

  /** Explains who can see the item. */
  explainAccess({ privateContent }: Pick<Sketch, 'privateContent'>): void {
    const kind = privateContent ? 'private' : 'public';
    // The plain text is only for a student's private item. A student's public item gets the
    // translation `sketch.explain.publicContentMember`, like anybody else's.
    const isPupils = privateContent && this.account.currentUser().user?.isStudentUser;
    const text = isPupils
      ? 'Private content will not appear in the community section.'
      : this.texts.instant(`sketch.explain.${kind}ContentMember`);
    void this.alerts.say(text, undefined, 'Ok');
  }

  // --- For staff ----------------------------------------------------------------------------

  /** Calls `changed` with the changed fields, and again to undo them if the server refuses. */
  async adminOptions(event: Event, sketch: Sketch, changed: (fields: Partial<Sketch>) => void) {
    // Loaded on demand. The import of `SketchOption` at the top is type-only and vanishes at run
    // time, so it doesn't load the component early.
    const { SketchOptionsComponent: component } = await import('./sketch-options.component');
    const inputs = { sketch, adminAccess: true };
    const option = await this.overlays.choose<SketchOption>(event, component, inputs);
    if (option === 'quality') await this.toggleQuality(sketch, changed);
    else if (option === 'clearFlags') await this.clearFlags(sketch, changed);
    else if (option) void this.toasts.presentToast(`NOT DONE >>> ${option}`);
  }

  /**
   * Shows the new value before the request and takes it back if that fails. A record without
   * `poorQuality` counts as good: the first toggle sends true, and a failure sets false.
   */
  private async toggleQuality(
    sketch: Sketch,
    changed: (fields: Partial<Sketch>) => void,
  ): Promise<void> {
    const poorQuality = !sketch.poorQuality;
    changed({ poorQuality });
    const query = {
      cpId: sketch.customPracticeId,
      poorQuaility: poorQuality,
      updateModified: false,
    };
    const request = this.api.postKvText('/drills/ToggleChalkBoardQuality.do', query);
    try {
      await sendAndConfirm(request);
      void this.toasts.presentToast('Quality Updated');
    } catch (error) {
      changed({ poorQuality: !poorQuality });
      const refused = 'The quality was not changed';
      void this.toasts.presentToast(failureMessage(error, refused, 'the quality was changed'));
    }
  }

  /**
   * Waits for the server before it changes the page, unlike `toggleQuality`, so a failure leaves
   * nothing to undo.
   */
  private async clearFlags(
    sketch: Sketch,
    changed: (fields: Partial<Sketch>) => void,
  ): Promise<void> {
    const question =
      'Are you sure you want to clear this sketchs flags?\nOnly admin have this button';
    if (!(await this.alerts.confirm(question, undefined, 'Yes', 'No'))) return;
    const query = { customPracticeId: sketch.customPracticeId };
    try {
      await sendAndConfirm(this.api.getKvText('/drills/Sketches/ClearFlags.do', query));
      changed({ flaggedInappropriateMilliseconds: -1, flaggedAdvertisementMilliseconds: -1 });
      await this.alerts.say('The flags have been deleted.');
    } catch (error) {
      const refused =
        'There was an error whilst attempting to clear these flags....\n\nPlease refresh and try again.';
      await this.alerts.say(failureMessage(error, refused, 'the flags were deleted'));
    }
  }

  // --- Editors ------------------------------------------------------------------------------

  /**
   * Opens the drawing in the editor. Resolves to the saved drawing, or to nothing if it wasn't
   * changed. If the user has saved a copy as a new drawing, opens the copy.
   */
  async editSketch({ customPracticeId }: Sketch): Promise<Sketch | undefined> {
    // The user may leave while the editor's code loads. The editor must not open then, so the
    // result `left` ends the method.
    const part = await this.overlay.duringUnlessLeft(
      () => import('../../chalkboard/chalkboard-utils.service'),
    );
    if (part === 'left') return undefined;
    const boards = this.injector.get(part.ChalkboardUtilsService);
    const saved = await boards.loadChalkboard(customPracticeId);
    // The editor returns a full record, with all fields of `Sketch`.
    const sketch = (saved || undefined) as Sketch | undefined;
    // The id tells what was saved. For item 12, a record with id 12 is the changed drawing and
    // goes back to the page. One with id 15 is a copy: it gets its own page, and the caller gets
    // nothing, so that it keeps showing the original.
    if (!sketch || sketch.customPracticeId === customPracticeId) return sketch;
    this.openCopy(sketch);
    return undefined;
  }

  /** Resolves with the saved animation; nothing if it wasn't saved. */
  async editAnimation(sketch: Sketch): Promise<Sketch | undefined> {
    const { AnimatorService } = await import('../animator/animator.service');
    const { customPracticeId: id, sportDetail, sportCodeId, sessionFolderId } = sketch;
    const hasSaved = await this.injector
      .get(AnimatorService)
      .editAnimator(
        id,
        sportDetail?.sportName ?? '',
        sportCodeId,
        this.account.currentUser(),
        sessionFolderId,
      );
    if (!hasSaved) return undefined;
    // The animator's result only tells whether it saved, so the changed record has to be fetched.
    const request = this.api.getKv<Sketch>('drills/JSON/CustomPractice.do', { cpId: id });
    // A failed request becomes undefined, and the check below also stops on a reply without an id,
    // so neither the folders nor the page get an unusable record.
    const saved = await firstValueFrom(request).catch(() => undefined);
    if (!saved?.customPracticeId) return undefined;
    this.folders.updateMedia(saved);
    return saved;
  }
}
