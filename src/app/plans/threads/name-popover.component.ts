/*
 * Draws a button with picture and name for each person it is given, and goes to that person's
 * profile on a tap. The chat opens it in a popover with the class `name-pop`, which the last style
 * rule sizes; that rule needs `::ng-deep`, because the popover element is not in this component's
 * template.
 */
import { Component, inject, input } from '@angular/core';
import { NavWithParamsService } from '../../core/nav-with-params.service';
import type { Person } from '../../core/records/person';
import { ProfileThumbComponent } from '../../ui/cards/profile-thumb.component';

/** Lists the other people in a conversation; a tap on one opens their profile. */
@Component({
  selector: 'app-name-popover',
  imports: [ProfileThumbComponent],
  template: `
    @for (person of otherNames(); track person.userAccountId) {
      <button type="button" (click)="openProfile(person)">
        <app-profile-thumb [user]="person" />
        <span translate="no">{{ person.fullName?.toLowerCase() }}</span>
      </button>
    }
  `,
  styles: `
    button {
      display: flex;
      width: 100%;
      min-height: 56px;
      align-items: center;
      gap: var(--space-3);
      padding: var(--space-1) var(--space-4);
      border-bottom: 1px solid var(--line);
      color: var(--ink);
      font-size: var(--text-m);
      text-align: start;
      text-transform: capitalize;
    }

    app-profile-thumb {
      width: 36px;
    }

    ::ng-deep ion-popover.name-pop {
      --width: 315px;
      --max-height: 60vh;
    }
  `,
})
export class NamePopoverComponent {
  private readonly navigation = inject(NavWithParamsService);
  /**
   * The rows are tracked by `userAccountId`, so no id may occur twice. Names are put in lower case
   * and then capitalised by the styles: "ROBIN ASHDOWN" appears as "Robin Ashdown".
   */
  readonly otherNames = input<readonly Person[]>([]);

  protected openProfile(user: Person): void {
    this.navigation.doNav({ profile: user.userAccountId }, { user });
  }
}
