import { Component, input } from '@angular/core';
import type { CustomPracticeBean } from '../../core/records/custom-practice';
import { IconComponent } from '../../ui/icon/icon.component';
import { injectClose } from '../../ui/modal/own-overlay';

/** With what the menu closes; its opener does the work. */
export type SketchOption = 'report' | 'republish' | 'clearFlags' | 'quality';

/** What can be done with an item beside its own menu; most of it is for staff. */
@Component({
  selector: 'app-sketch-options',
  imports: [IconComponent],
  template: `
    @if (!fromCommunityList()) {
      <button type="button" (click)="choose($event, 'report')">
        <app-icon name="far-flag-alt" />
        <span>Report <small>spam, abuse</small></span>
      </button>
    }
    @if (adminAccess()) {
      <h3>Admin Only</h3>
      @if (fromCommunityList()) {
        <button type="button" (click)="choose($event, 'republish')">
          <app-icon [name]="alwaysNew() ? 'far-thumbs-up' : 'far-thumbs-down'" />
          Republish
        </button>
      } @else {
        <button type="button" (click)="choose($event, 'clearFlags')">
          <app-icon name="far-flag-alt" />
          Clear Flags
        </button>
        @if (!message() && !comment()) {
          <button type="button" (click)="choose($event, 'quality')">
            <app-icon [name]="sketch()?.poorQuality ? 'far-thumbs-down' : 'far-thumbs-up'" />
            Toggle Quality
          </button>
        }
      }
    }
  `,
  styleUrl: '../../ui/menu-list.scss',
})
export class SketchOptionsComponent {
  private readonly close = injectClose<SketchOption>();
  readonly adminAccess = input(false);
  readonly sketch = input<CustomPracticeBean>();
  /** Opened for a comment of the item, or for a message. */
  readonly comment = input<unknown>();
  readonly message = input<unknown>();
  /** Opened for the whole list of public items. */
  readonly fromCommunityList = input(false);
  /** That list comes fresh from the server. */
  readonly alwaysNew = input(false);

  protected choose(event: Event, option: SketchOption): void {
    event.stopPropagation();
    void this.close(option);
  }
}
