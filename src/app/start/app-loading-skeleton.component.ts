/*
 * Draws a still imitation of a feed from markup and styles alone. It needs no input or service, so
 * it can appear before any data exists. Screen readers get the host's "Loading" label, while
 * aria-hidden keeps the sample cards and tab names from them.
 */
import { Component } from '@angular/core';

/** A placeholder that looks like the home page, shown until the first page has loaded. */
@Component({
  selector: 'app-app-loading-skeleton',
  host: { class: 'ion-page', role: 'status', 'aria-label': 'Loading' },
  template: `
    <div class="top"></div>
    <div class="left"></div>
    <main aria-hidden="true">
      <div class="banner shape"></div>
      <div class="segment"><span>Trending</span><span>Activity</span><span>My Team</span></div>
      @for (row of rows; track row) {
        <div class="card">
          <div class="author"><i class="shape"></i><b class="shape"></b></div>
          <div class="picture shape"></div>
          <div class="line shape"></div>
          <div class="line short shape"></div>
        </div>
      }
    </main>
  `,
  styleUrl: './app-loading-skeleton.component.scss',
})
export class AppLoadingSkeletonComponent {
  /**
   * One card per entry. The numbers serve only as track keys, so they must differ.
   */
  protected readonly rows = [1, 2, 3];
}
