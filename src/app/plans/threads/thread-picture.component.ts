/*
 * Draws a conversation's round picture from the result of `peopleOf`. A single other person
 * appears with their own picture, while a group gets three or four heads on a coloured ground.
 * With neither, just the plain disc remains. All layers share one grid cell, so the initials lie
 * on top of whatever is below them.
 */
import { Component, computed, input } from '@angular/core';
import { ProfileThumbComponent } from '../../ui/cards/profile-thumb.component';
import { IconComponent } from '../../ui/icon/icon.component';
import type { ThreadPeople } from './thread-people';

/** A round picture for a conversation: the other person, or heads in the group's colour. */
@Component({
  selector: 'app-thread-picture',
  imports: [IconComponent, ProfileThumbComponent],
  host: { '[class]': 'look()' },
  template: `
    @let who = people();
    @if (who.imageUser; as user) {
      <app-profile-thumb [user]="user" />
    } @else if (who.heads) {
      <span class="heads">
        @for (head of heads(); track head) {
          <app-icon name="fas-user" />
        }
      </span>
    }
    @if (withInitials()) {
      <span class="initials" [attr.data-initials]="who.initials"></span>
    }
  `,
  styles: `
    :host {
      --ground: var(--shape);
      --heads: var(--line-strong);

      position: relative;
      display: grid;
      overflow: hidden;
      border-radius: 50%;
      aspect-ratio: 1;
      background: var(--ground);
      color: var(--ink-inverse);
      place-items: center;
    }

    :host > * {
      grid-area: 1 / 1;
    }

    /* Each group has its own colour. */
    :host(.group1) {
      --ground: #34a2d1;
      --heads: #216e9b;
    }

    :host(.group2) {
      --ground: #3aa945;
      --heads: #197b23;
    }

    :host(.group3) {
      --ground: #c7211f;
      --heads: #950d0b;
    }

    :host(.group4) {
      --ground: #f1b108;
      --heads: #b98805;
    }

    :host(.group5) {
      --ground: #8e3aa9;
      --heads: #681c81;
    }

    app-profile-thumb {
      width: 100%;
    }

    .heads {
      display: flex;
      width: 84%;
      flex-wrap: wrap;
      justify-content: center;
      color: var(--heads);
      /* With larger texts, three heads would not fit. */
      font-size: min(1.1em, 17.6px);
      line-height: 1;
    }

    .initials {
      z-index: 1;
      display: grid;
      width: 100%;
      height: 100%;
      background: rgb(0 0 0 / 30%);
      font-weight: 700;
      place-items: center;
      text-shadow: 0 0 3px rgb(0 0 0 / 60%);

      /* Hidden from screen readers; the parent component names the people. */
      &::after {
        content: attr(data-initials);
      }
    }
  `,
})
export class ThreadPictureComponent {
  readonly people = input.required<ThreadPeople>();
  /** Number of the group's colour, from 1 to 5. */
  readonly rndInt = input(1);
  /**
   * The initials are written by the styles from the `data-initials` attribute, over a dark layer
   * that covers the whole picture.
   */
  readonly withInitials = input(false);

  /**
   * Only groups get a colour class. Without one, or with a number outside 1 to 5, no group rule
   * matches and the default colours of `:host` stay.
   */
  protected readonly look = computed(() => (this.people().heads ? `group${this.rndInt()}` : ''));
  protected readonly heads = computed(() =>
    Array.from({ length: this.people().heads }, (_, i) => i),
  );
}
