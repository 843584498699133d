import { inject, Service } from '@angular/core';
import { BehaviorSubject, type Observable } from 'rxjs';
import { UserAccountService } from '../account/user-account.service';

export type RightBarMessage = 'search' | 'clipboard' | 'openClipboard' | 'closeClipboard' | 'close';

/** Wishes for the frame's right-hand menu. */
@Service()
export class RightBarService {
  private readonly rightBarMessages = new BehaviorSubject<RightBarMessage | undefined>(undefined);

  constructor() {
    // The panel of the next person stays closed until they ask for it.
    inject(UserAccountService).signingOut.subscribe(() => this.rightBarMessages.next(undefined));
  }

  getRightBarMessages(): Observable<RightBarMessage | undefined> {
    return this.rightBarMessages.asObservable();
  }

  updateRightBar(message: RightBarMessage): void {
    this.rightBarMessages.next(message);
  }
}
