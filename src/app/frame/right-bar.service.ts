import { Service } from '@angular/core';
import { BehaviorSubject, type Observable } from 'rxjs';

export type RightBarMessage =
  | 'search'
  | 'clipboard'
  | 'openClipboard'
  /** Opens the clipboard without the user having asked for it. */
  | 'showClipboard'
  | 'closeClipboard'
  | 'close';

/** Requests to open or close the frame's right-hand panel. */
@Service()
export class RightBarService {
  private readonly rightBarMessages = new BehaviorSubject<RightBarMessage | undefined>(undefined);

  getRightBarMessages(): Observable<RightBarMessage | undefined> {
    return this.rightBarMessages.asObservable();
  }

  updateRightBar(message: RightBarMessage): void {
    this.rightBarMessages.next(message);
  }
}
