import { Component, input } from '@angular/core';
import type { CustomPracticeBean } from '../../core/records/custom-practice';
import { IconComponent } from '../../ui/icon/icon.component';
import { injectClose } from '../../ui/modal/own-overlay';

/** The choice with which the menu closes. The caller carries it out. */
export type SketchOption = 'report' | 'republish' | 'clearFlags' | 'quality';

/** Menu of further actions on an item, mostly for staff. */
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
  /** Set if the menu is for a comment or a message. */
  readonly comment = input<unknown>();
  readonly message = input<unknown>();
  /** Whether the menu is for the list of public items. */
  readonly fromCommunityList = input(false);
  /** Whether that list is always loaded live. */
  readonly alwaysNew = input(false);

  protected choose(event: Event, option: SketchOption): void {
    event.stopPropagation();
    void this.close(option);
  }
}
