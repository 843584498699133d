/*
 * Shows the current sport's top coaches under a heading, and renders nothing at all while there
 * are none, be it during loading or after a failure.
 */
import { Component } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { CoachStripComponent } from './coach-strip.component';
import { injectTopCoaches } from './top-coaches';

/** Suggests coaches to users who follow nobody yet. */
@Component({
  selector: 'app-top-coaches',
  imports: [CoachStripComponent, TranslatePipe],
  template: `
    @if (coaches().length) {
      <h2>{{ 'newsfeed.activity.topCoaches' | translate }}</h2>
      <app-coach-strip [coaches]="coaches()" [label]="'newsfeed.activity.topCoaches' | translate" />
    }
  `,
  styles: `
    h2 {
      padding: var(--space-3) var(--space-4) 0;
      font-size: var(--text-m);
    }
  `,
})
export class TopCoachesComponent {
  /**
   * Must be called in a field initializer or constructor, because it injects services.
   */
  protected readonly coaches = injectTopCoaches();
}
