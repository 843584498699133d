/*
 * Collects a heading in a dialog and returns it to the opener through close. The form sends the
 * typed text, and the buttons send the title of a predefined kind with a star in front. Closing
 * from the bar passes no value, which the practice row takes as a cancelled dialog. The plan
 * itself isn't touched here.
 */
import { Component, signal } from '@angular/core';
import { noteStyles } from '../../../plan/plan-styles';
import { IconComponent } from '../../../ui/icon/icon.component';
import { ModalBarComponent } from '../../../ui/modal/modal-bar.component';
import { injectClose } from '../../../ui/modal/own-overlay';

/** Asks for the heading of a new block: free text, or one of the types with icon and colour. */
@Component({
  selector: 'lib-add-new-block',
  imports: [IconComponent, ModalBarComponent],
  template: `
    <app-modal-bar heading="Add new block" (closed)="close()" />
    <form (submit)="addNew($event)">
      <label>
        New Block Heading
        <input
          type="text"
          autocomplete="off"
          placeholder="Enter heading for new block"
          [value]="heading()"
          (input)="heading.set($any($event.target).value)"
        />
      </label>
      <button type="submit" class="bare-button" aria-label="Add block">
        <app-icon name="fas-check-circle" />
      </button>
    </form>
    <p>or choose a box with an icon</p>
    @for (kind of kinds; track kind.title) {
      <button
        type="button"
        class="choice kind"
        [style.border-left-color]="kind.headingBar.fillColour"
        (click)="addBlock(kind.title)"
      >
        <span
          class="icon"
          [style.background-color]="kind.headingBar.fillColour"
          [style.-webkit-mask-image]="'url(' + kind.iconPath + ')'"
        ></span>
        {{ kind.title }}
      </button>
    }
  `,
  styleUrls: ['../../small-dialog.scss', './dialogs.scss'],
  styles: `
    form {
      display: flex;
      align-items: flex-end;
      gap: var(--space-2);
      padding: var(--space-4);
    }

    label {
      flex: 1;
      color: var(--ink-quiet);
      font-size: var(--text-s);
    }

    input {
      display: block;
      box-sizing: border-box;
      width: 100%;
      min-height: var(--target);
      margin-top: var(--space-1);
      padding: 0 var(--space-3);
      border: 1px solid var(--line-strong);
      border-radius: var(--corner);
      background: var(--card);
      color: var(--ink);
      font: inherit;
      font-size: var(--text-m);
    }

    form button {
      color: var(--brand-text);
      font-size: 28px;
    }

    p {
      margin: 0 0 var(--space-3);
      color: var(--ink-quiet);
      text-align: center;
    }

    .kind {
      display: flex;
      min-height: var(--target);
      flex: none;
      align-items: center;
      gap: var(--space-3);
      border-left: 5px solid;
    }

    .icon {
      width: 20px;
      height: 20px;
      mask: center / contain no-repeat;
    }
  `,
})
export class AddNewBlockComponent {
  protected readonly close = injectClose<{ newTrue?: true; heading: string }>();
  /**
   * Updated on every input event, so submitting with Enter sends the latest text.
   */
  protected readonly heading = signal('');
  protected readonly kinds = offeredKinds();

  protected addNew(event: Event): void {
    // Without this the browser would submit the form itself and load the page anew, losing the
    // dialog and the editor.
    event.preventDefault();
    // An empty field still returns an object. The practice row tests for the object and not for
    // its heading, so it adds a block in that case too.
    void this.close({ newTrue: true, heading: this.heading() });
  }

  protected addBlock(kind: string): void {
    // The star sets a chosen kind apart from typed text: the button for a kind titled "Rules"
    // returns "*Rules", while typing the same word returns "Rules".
    void this.close({ heading: `*${kind}` });
  }
}

function offeredKinds() {
  // Picks the kinds by name, so a style added to noteStyles doesn't appear until it is listed
  // here. The array gives the order of the buttons. Titles must differ, because the template
  // tracks the buttons by title.
  const { coachingPoints, progression, discussion, teach, rationale, recap, rules } = noteStyles();
  return [coachingPoints, progression, discussion, teach, rationale, recap, rules];
}
