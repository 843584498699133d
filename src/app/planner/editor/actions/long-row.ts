import { afterNextRender, inject, Injectable, Injector, signal } from '@angular/core';
import type { SectionPracticeBean } from '../../../plan/session-plan';

/** Height in px on the unscaled page. */
const LONG = 600;

/** Suggests a new row when one has become too long to print well. */
@Injectable()
export class LongRow {
  private readonly injector = inject(Injector);
  private readonly warned = signal<SectionPracticeBean | undefined>(undefined);
  readonly row = this.warned.asReadonly();

  /** Measures a row after its change has been rendered. */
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
