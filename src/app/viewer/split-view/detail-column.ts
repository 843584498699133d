import { BehaviorSubject, type Observable } from 'rxjs';

/** Whether something is open beside a section's list. The section's service keeps it for all to steer. */
export abstract class DetailColumn {
  private readonly childOpenSubject = new BehaviorSubject(false);

  getChildRoot(): Observable<boolean> {
    return this.childOpenSubject.asObservable();
  }

  /** Anything but "Open" closes it. */
  setChildRoot(state: string): void {
    this.childOpenSubject.next(state === 'Open');
  }
}
