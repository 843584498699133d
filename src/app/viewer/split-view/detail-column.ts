import { BehaviorSubject, type Observable } from 'rxjs';

/**
 * Remembers whether something is open beside a section's list. Extended by the sections' services.
 */
export abstract class DetailColumn {
  private readonly childOpenSubject = new BehaviorSubject(false);

  getChildRoot(): Observable<boolean> {
    return this.childOpenSubject.asObservable();
  }

  /** Any value but "Open" closes the column. */
  setChildRoot(state: string): void {
    this.childOpenSubject.next(state === 'Open');
  }
}
