import { inject, Service } from '@angular/core';
import { ToastService } from '../../core/toast.service';

const FAILURE = 'upload-failure-';

/**
 * Tells the user which files were not uploaded. One message lists all of them, and stays until it
 * is closed.
 */
@Service()
export class UploadFailures {
  private readonly toasts = inject(ToastService);
  /** Names of the files in the current message. */
  private names: string[] = [];
  /** Number of the latest message, which is part of its id. */
  private latest = 0;

  /** Resolves to true if the user wants to try again. */
  async tell(name: string): Promise<boolean> {
    const names = [...this.names, name];
    this.forget();
    this.names = names;
    const header = names[1] ? 'These files were not uploaded' : 'This file was not uploaded';
    return this.toasts.offer(names.join(', '), header, 'Try again', FAILURE + ++this.latest);
  }

  /**
   * Lists picked files that can't be uploaded; at the top, because the button for the others is at
   * the bottom.
   */
  tellRefused(names: string[]): void {
    const header = `${names.length > 1 ? 'These files' : 'This file'} can’t be uploaded`;
    void this.toasts.presentToastWithOptions(names.join(', '), header, 'top');
  }

  /** The server puts a file into the user's own folder if the chosen one doesn't accept it. */
  tellPlace(name: string): void {
    const reason = 'The chosen folder was deleted, or you can no longer add files to it.';
    void this.toasts.presentToastWithOptions(reason, `“${name}” is in your own folder`);
  }

  forget(): void {
    if (this.names.length) this.toasts.takeBack(FAILURE + this.latest);
    this.names = [];
  }
}
