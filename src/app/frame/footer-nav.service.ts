import { Service } from '@angular/core';
import { BehaviorSubject, type Observable } from 'rxjs';

/** Hides the navigation footer when the user scrolls down, and shows it when they scroll up. */
@Service()
export class FooterNavService {
  private readonly showingNavFooterSubject = new BehaviorSubject<boolean | undefined>(undefined);
  private isScrolling = false;
  /** Tells for each open viewer whether it has a footer. The last viewer is in front. */
  readonly viewers = new Set<() => boolean>();

  onScroll(event: { detail: { deltaY: number } }): void {
    const { deltaY } = event.detail;
    if (deltaY === 0 || deltaY > 0 === this.isScrolling) return;
    this.isScrolling = deltaY > 0;
    this.setNavFooter(!this.isScrolling);
  }

  setNavFooter(showing: boolean): void {
    const hasFooter = [...this.viewers].at(-1);
    this.showingNavFooterSubject.next(showing && hasFooter?.() !== false);
  }

  getNavFooter(): Observable<boolean | undefined> {
    return this.showingNavFooterSubject.asObservable();
  }
}
