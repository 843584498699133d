import { inject, Service } from '@angular/core';
import { ToastService } from '../../core/toast.service';

const FAILURE = 'upload-failure-';
const MOST_NAMES = 3;

/** Names only a few files, so that the message doesn't cover the page. */
function listed(names: string[]): string {
  const others = names.length - MOST_NAMES;
  const named = names.slice(0, MOST_NAMES).join(', ');
  return others > 0 ? `${named} and ${others} more` : named;
}

/**
 * Tells the user which files were not uploaded. There is one message for all of them, which stays
 * until it is closed.
 */
@Service()
export class UploadFailures {
  private readonly toasts = inject(ToastService);
  /** Names of the files in the current message. */
  private names: string[] = [];
  /** Number of the latest message, which is part of its id. */
  private latest = 0;

  /** Resolves to true if the user wants to try again. */
  async show(name: string): Promise<boolean> {
    const names = [...this.names, name];
    this.forget();
    this.names = names;
    const header = names[1] ? 'These files were not uploaded' : 'This file was not uploaded';
    return this.toasts.offer(listed(names), header, 'Try again', FAILURE + ++this.latest);
  }

  /**
   * Lists picked files that can't be uploaded; at the top, because the button for the others is at
   * the bottom.
   */
  showRefused(names: string[]): void {
    const header = `${names.length > 1 ? 'These files' : 'This file'} can’t be uploaded`;
    void this.toasts.presentToastWithOptions(listed(names), header, 'top');
  }

  /** The server puts a file into the user's own folder if the chosen one doesn't accept it. */
  showOtherFolder(name: string): void {
    const reason = 'The chosen folder was deleted, or you can no longer add files to it.';
    void this.toasts.presentToastWithOptions(reason, `“${name}” is in your own folder`);
  }

  forget(): void {
    if (this.names.length) this.toasts.takeBack(FAILURE + this.latest);
    this.names = [];
  }
}
