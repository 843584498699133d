import { inject, Service } from '@angular/core';
import { ToastService } from '../../core/toast.service';

const FAILURE = 'upload-failure-';

/** Tells which files never came: one message for all of them, which stays until it is read. */
@Service()
export class UploadFailures {
  private readonly toasts = inject(ToastService);
  /** The names that the user is being told. */
  private names: string[] = [];
  /** Number of the latest message, which is part of its id. */
  private latest = 0;

  /** True when they are to be sent again. */
  async tell(name: string): Promise<boolean> {
    const names = [...this.names, name];
    this.forget();
    this.names = names;
    const header = names[1] ? 'These files were not uploaded' : 'This file was not uploaded';
    return this.toasts.offer(names.join(', '), header, 'Try again', FAILURE + ++this.latest);
  }

  /** What can't even be picked. */
  tellRefused(names: string[]): void {
    const header = `${names.length > 1 ? 'These files' : 'This file'} can’t be uploaded`;
    void this.toasts.presentToastWithOptions(names.join(', '), header);
  }

  /** The server puts a file into its owner's own folder where the wanted one takes none. */
  tellPlace(name: string): void {
    const reason = 'The folder that it was meant for is gone, or not open to you any more.';
    void this.toasts.presentToastWithOptions(reason, `“${name}” is in your own folder`);
  }

  forget(): void {
    if (this.names.length) this.toasts.takeBack(FAILURE + this.latest);
    this.names = [];
  }
}
