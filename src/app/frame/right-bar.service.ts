import { Service } from '@angular/core';
import { BehaviorSubject, type Observable } from 'rxjs';

export type RightBarMessage =
  | 'search'
  | 'clipboard'
  | 'openClipboard'
  /** Nobody has asked for it. */
  | 'showClipboard'
  | 'closeClipboard'
  | 'close';

/** Wishes for the frame's right-hand menu. */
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
