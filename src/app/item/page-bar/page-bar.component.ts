import { Component, input, output } from '@angular/core';
import { IconComponent } from '../../ui/icon/icon.component';

/** The white buttons at the top of an item's page, on wide windows only. */
@Component({
  selector: 'app-page-bar',
  imports: [IconComponent],
  template: `
    @if (fromFeed()) {
      <img alt="" [src]="feedPicture()" />
    }
    @if (isStaff()) {
      <button type="button" aria-label="Staff options" (click)="options.emit($event)">
        <app-icon name="fas-user-lock" />
      </button>
    }
    @if (canCopyText()) {
      <button type="button" aria-label="Copy the texts" (click)="textsWanted.emit()">
        <app-icon name="far-copy" />
      </button>
      <button type="button" aria-label="Get the video" (click)="options.emit($event)">
        <app-icon name="fal-cloud-download" />
      </button>
    }
    @if (canReturnToList()) {
      <button type="button" aria-label="Close" (click)="closed.emit()">
        <app-icon name="far-times" />
      </button>
    }
  `,
  styleUrl: './page-bar.component.scss',
})
export class PageBarComponent {
  readonly fromFeed = input(false);
  /** Icon for the kind of item, shown if the item was opened from a feed. */
  readonly feedPicture = input('./assets/gfx/sportsDrillsW.svg');
  readonly isStaff = input(false);
  readonly canCopyText = input(false);
  readonly canReturnToList = input(false);
  readonly options = output<Event>();
  readonly textsWanted = output<void>();
  readonly closed = output<void>();
}
