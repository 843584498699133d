/*
 * Turns the account's stream into a signal and rebuilds the content in an effect whenever a record
 * or the input changes.
 */
import {
  Directive,
  effect,
  inject,
  input,
  TemplateRef,
  ViewContainerRef,
  untracked,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { UserAccountService } from '../account/user-account.service';

/** Shows its content only while a user is signed in; with `false`, only while nobody is. */
@Directive({ selector: '[appShowAuthed]' })
export class ShowAuthedDirective {
  readonly appShowAuthed = input<boolean>();

  constructor() {
    const template = inject(TemplateRef);
    const container = inject(ViewContainerRef);
    const record = toSignal(inject(UserAccountService).loggedInUser, {
      requireSync: true,
      // Counts every published record as a change, even the same object, so the content is created
      // afresh.
      equal: () => false,
    });
    effect(() => {
      const shown = !!record().user?.userAccountId === !!this.appShowAuthed();
      // Signals read while the content is created must not become triggers of this effect.
      untracked(() => {
        container.clear();
        if (shown) container.createEmbeddedView(template);
      });
    });
  }
}
