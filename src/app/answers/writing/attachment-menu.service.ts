/*
 * Lets the user pick a source for an attachment and then follows one of two paths. A file from the
 * device is chosen without leaving the page, and its id is returned to the caller. For the folders
 * or the drills, the draft is saved first, then the app navigates away and the result is
 * undefined.
 */
import { inject, Service } from '@angular/core';
import { SportDefinitionsService } from '../../core/sports/sport-definitions.service';
import type { AttachmentSource } from '../../create/menu-entries';
import { DrillsService } from '../../drills/drills.service';
import { UploadWindowService } from '../../sketches/uploads/upload-window.service';
import { BackNavigationService } from '../../ui/back-navigation.service';
import { FabService } from '../../ui/fab.service';
import { OverlayService } from '../../ui/modal/overlay.service';
import { PickedFileService } from './picked-file.service';

/** Asks where to look for an attachment, and goes there. */
@Service()
export class AttachmentMenuService {
  private readonly drills = inject(DrillsService);
  private readonly fab = inject(FabService);
  private readonly overlays = inject(OverlayService);
  private readonly sports = inject(SportDefinitionsService);
  private readonly picked = inject(PickedFileService);
  private readonly backNavigation = inject(BackNavigationService);
  private readonly uploads = inject(UploadWindowService);

  /**
   * Resolves with the id of a file that is being uploaded, see `PickedFileService`. Calls `leave`
   * to save the draft before it opens another page.
   */
  async open(sportName: string | undefined, leave: () => unknown): Promise<string | undefined> {
    const source = await this.ask();
    if (source === 'device') {
      const file = await this.uploads.openForOne();
      // If no file was chosen, `expect` is not called.
      return file && this.picked.expect(file);
    }
    if (!source) return undefined;
    // Awaited before any navigation, so the draft is stored while its page is still there. Closing
    // the menu without a choice doesn't get this far.
    await leave();
    // The open menu could cover that page.
    this.fab.setVisilibility('closeIfOpen');
    if (source === 'folders') await this.backNavigation.leaveFor('/app/folders', 'root');
    else await this.browse(sportName);
    // The caller gets the same result as for a dismissed menu.
    return undefined;
  }

  private async ask(): Promise<AttachmentSource | undefined> {
    // Imported on demand, so the dialog's code loads only once somebody asks for it.
    const { AnswerAttachmentModalComponent } =
      await import('../../create/answer-attachment-modal.component');
    const { data } = await this.overlays.open<AttachmentSource>({
      id: 'attachModal',
      component: AnswerAttachmentModalComponent,
      cssClass: 'answer-attachment-modal',
    });
    return data;
  }

  private async browse(sportName = ''): Promise<void> {
    // A sport without a definition keeps its name as given in the path.
    const folder = this.sports.getSportDefByName(sportName)?.sportNameHypenated ?? sportName;
    // The drills keep their current category and open child unless the navigation went through.
    if (!(await this.backNavigation.leaveFor(`/app/drills/${folder}`, 'root'))) return;
    this.drills.setCurrentCatIndex(-1);
    this.drills.setChildOpen('', 'from answer attachment');
  }
}
