import { Service } from '@angular/core';
import { BehaviorSubject, type Observable } from 'rxjs';

/** Tells the frame of the signed-out pages whether the login page is open. */
@Service()
export class LoginStateService {
  private readonly open = new BehaviorSubject(false);

  getLoginState(): Observable<boolean> {
    return this.open.asObservable();
  }

  setLoginState(open: boolean): void {
    this.open.next(open);
  }
}
