import { afterNextRender, inject, Injectable, Injector, signal } from '@angular/core';
import type { SectionPracticeBean } from '../../../plan/session-plan';

/** In px of the unscaled page. */
const LONG = 600;

/** Suggests a new row where one has grown too long to print well. */
@Injectable()
export class LongRow {
  private readonly injector = inject(Injector);
  private readonly warned = signal<SectionPracticeBean | undefined>(undefined);
  readonly row = this.warned.asReadonly();

  /** Looks at a row once its change is on the page. */
  checkHeight(row: SectionPracticeBean, element: HTMLElement): void {
    const check = () => {
      if (element.offsetHeight > LONG) this.warned.set(row);
    };
    afterNextRender({ read: check }, { injector: this.injector });
  }

  clear(): void {
    this.warned.set(undefined);
  }
}
