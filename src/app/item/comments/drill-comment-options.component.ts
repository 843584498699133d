import { Component, computed, input } from '@angular/core';
import type { IconName } from '../../ui/icon/icon-name';
import { IconComponent } from '../../ui/icon/icon.component';
import { injectClose } from '../../ui/modal/own-overlay';

export type CommentOption =
  'reply' | 'report' | 'clearFlags' | 'changeRating' | 'delete' | 'deleteJustComment';

interface Entry {
  key: CommentOption;
  icon: IconName;
  text: string;
  more?: string;
}

const FOR_ALL: Entry[] = [
  { key: 'reply', icon: 'far-comment', text: 'Reply', more: 'respond to comment' },
  { key: 'report', icon: 'far-flag-alt', text: 'Report', more: 'spam, abuse' },
];
const FOR_STAFF: Entry[] = [
  { key: 'clearFlags', icon: 'far-flag-alt', text: 'Clear Flags' },
  { key: 'changeRating', icon: 'far-star', text: 'Edit Rating' },
  { key: 'delete', icon: 'far-trash-alt', text: 'Delete', more: 'Rating & Comment' },
  { key: 'deleteJustComment', icon: 'far-trash-alt', text: 'Delete', more: '- just comment' },
];

/** The menu of a comment. The popover closes with the key of the chosen entry. */
@Component({
  selector: 'app-drill-commment-options',
  imports: [IconComponent],
  template: `
    @for (entry of forAll(); track entry.key) {
      <button type="button" (click)="go($event, entry.key)">
        <app-icon [name]="entry.icon" />
        <span
          >{{ entry.text }} <small>{{ entry.more }}</small></span
        >
      </button>
    }
    @if (adminAccess()) {
      <h3>Admin Only</h3>
      @for (entry of forStaff; track entry.key) {
        <button type="button" (click)="go($event, entry.key)">
          <app-icon [name]="entry.icon" />
          <span
            >{{ entry.text }} <small>{{ entry.more }}</small></span
          >
        </button>
      }
    }
  `,
  styleUrl: '../../ui/menu-list.scss',
})
export class DrillCommentOptionsComponent {
  private readonly close = injectClose<CommentOption>();
  readonly adminAccess = input(false);
  readonly canReply = input(true);
  protected readonly forAll = computed(() =>
    FOR_ALL.filter(({ key }) => key !== 'reply' || this.canReply()),
  );
  protected readonly forStaff = FOR_STAFF;

  go(event: Event, key: CommentOption): void {
    event.stopPropagation();
    void this.close(key);
  }
}
