import { inject, Service } from '@angular/core';
import { AlertService } from '../../core/alert.service';

/** Shows the editor's questions. */
@Service()
export class DrawingQuestionsService {
  private readonly alerts = inject(AlertService);

  /** Resolves to the new title, or to nothing if it is empty or the dialog was dismissed. */
  async askTitle(title: string | undefined): Promise<string | undefined> {
    const { data } = await this.alerts.open<{ title: string }>({
      header: title ? 'Edit Title' : 'Add Title',
      inputs: [{ name: 'title', type: 'text', value: title ?? '', placeholder: 'Untitled' }],
      buttons: [{ text: 'Ok', role: 'ok' }],
    });
    return data?.title.trim();
  }

  /** Resolves to "save" or "discard"; any other answer keeps the editor open. */
  async askToSave(): Promise<string | undefined> {
    const { role } = await this.alerts.open({
      header: 'Save Changes',
      message: 'You have unsaved changes, do you wish to save them before closing?',
      buttons: [
        { text: 'Discard changes & Exit', role: 'discard' },
        { text: 'Save & Exit', role: 'save' },
      ],
    });
    return role;
  }

  /** Asks whether to continue an unsaved drawing. */
  async askToCarryOn(title?: string): Promise<boolean> {
    const { role } = await this.alerts.open({
      header: 'Unsaved Drawing',
      message: `${title || 'A drawing'} was left before it was saved. Carry on with it?`,
      backdropDismiss: false,
      buttons: [
        { text: 'Discard it', role: 'discard' },
        { text: 'Carry on', role: 'carryOn' },
      ],
    });
    return role === 'carryOn';
  }

  /**
   * Asks what to do if the drawing was changed or deleted on the server meanwhile. Resolves to
   * "copy" or "replace"; any other answer cancels the save.
   */
  async askWhichStays(isGone: boolean): Promise<string | undefined> {
    const replace = { text: 'Replace the other one', role: 'replace' };
    const { role } = await this.alerts.open({
      header: isGone ? 'Drawing Deleted' : 'Drawing Changed',
      message: isGone
        ? 'This drawing was deleted on another device or page. Yours is still here.'
        : 'This drawing was saved on another device or page since you opened it.',
      buttons: [{ text: 'Save as a new drawing', role: 'copy' }, ...(isGone ? [] : [replace])],
    });
    return role;
  }

  async showOtherUserNotice(): Promise<void> {
    await this.alerts.open({
      header: 'Somebody else is signed in now',
      message: 'Your drawing is kept on this device. Sign in again, then save it.',
      buttons: ['OK'],
    });
  }

  async askToClear(): Promise<boolean> {
    const { role } = await this.alerts.open({
      header: 'Clear Canvas',
      subHeader:
        'Are you sure you wish to clear your canvas and start again all changes will be lost',
      buttons: [
        { text: 'Cancel', role: 'cancel' },
        { text: 'Clear', role: 'destructive' },
      ],
    });
    return role === 'destructive';
  }
}
