import { Component, input } from '@angular/core';
import type { InteractionNotification } from './interaction-notification';
import { NotificationItemComponent } from './notification-item.component';

/** Shown above an item that the user opened from an activity: the activity itself. */
@Component({
  selector: 'app-came-by',
  imports: [NotificationItemComponent],
  template: `
    <app-notification-item
      [not]="not()"
      [viewedMillis]="not().viewedMillis"
      [personal]="false"
      [objectPresent]="true"
    />
  `,
  styles: ':host { display: block; }',
})
export class CameByComponent {
  readonly not = input.required<InteractionNotification>();
}
