import { Component, input } from '@angular/core';
import type { InteractionNotification } from './interaction-notification';
import { NotificationItemComponent } from './notification-item.component';

/** Stands over an item: the activity through which its reader came to it. */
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
