import { afterNextRender, inject, Injectable, Injector, signal } from '@angular/core';
import type { SectionPracticeBean } from '../../../plan/session-plan';

/** In px of the unscaled page. */
const LONG = 600;

/** Suggests a new row where one has grown too long to print well. */
@Injectable()
export class LongRow {
  private readonly injector = inject(Injector);
  /** Whoever has been told once about a row knows it. */
  private readonly known = new Set<SectionPracticeBean | number>();
  private readonly warned = signal<SectionPracticeBean | undefined>(undefined);
  readonly row = this.warned.asReadonly();

  /** Looks at a row once its change is on the page. */
  checkHeight(row: SectionPracticeBean, element: HTMLElement): void {
    const check = () => {
      // A save gives the row another record, and a new one its id.
      const names = [row, row.sectionPracticeId].filter((name) => name !== -1);
      if (element.offsetHeight <= LONG || names.some((name) => this.known.has(name))) return;
      names.forEach((name) => this.known.add(name));
      this.warned.set(row);
    };
    afterNextRender({ read: check }, { injector: this.injector });
  }

  clear(): void {
    this.warned.set(undefined);
  }
}
