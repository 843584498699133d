import { Service, signal } from '@angular/core';
import { BehaviorSubject, type Observable } from 'rxjs';

/** Hides the navigation footer when the user scrolls down, and shows it when they scroll up. */
@Service()
export class FooterNavService {
  private readonly showingNavFooterSubject = new BehaviorSubject<boolean | undefined>(undefined);
  private isScrolling = false;
  /** The viewers of items, the one in front last. */
  readonly viewers = signal<readonly object[]>([]);

  onScroll(event: { detail: { deltaY: number } }): void {
    const { deltaY } = event.detail;
    if (deltaY === 0 || deltaY > 0 === this.isScrolling) return;
    this.isScrolling = deltaY > 0;
    this.showingNavFooterSubject.next(!this.isScrolling);
  }

  setNavFooter(showing: boolean): void {
    this.showingNavFooterSubject.next(showing);
  }

  getNavFooter(): Observable<boolean | undefined> {
    return this.showingNavFooterSubject.asObservable();
  }
}
