/*
 * Renders the directive twice with opposite values and follows the text through a sign-in, a
 * repeated record and a sign-out. Exactly one of the two words must be visible at each step.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { BehaviorSubject } from 'rxjs';
import { expect, it } from 'vitest';
import { UserAccountService } from '../account/user-account.service';
import type { UserDetails } from '../account/user-details';
import { ShowAuthedDirective } from './show-authed.directive';

@Component({
  selector: 'app-host',
  imports: [ShowAuthedDirective],
  template: `<b *appShowAuthed="true">in</b><b *appShowAuthed="false">out</b>`,
})
class HostComponent {}

it('shows different content to signed-in users and to guests', async () => {
  const loggedInUser = new BehaviorSubject<UserDetails>({});
  const providers = [{ provide: UserAccountService, useValue: { loggedInUser } }];
  const host = TestBed.configureTestingModule({ providers }).createComponent(HostComponent);
  // Waits until the directive's effect has run and the view is up to date.
  const shown = async () => {
    await host.whenStable();
    return host.nativeElement.textContent;
  };
  expect(await shown()).toBe('out');
  const record: UserDetails = { user: { userAccountId: 7, userName: 'a' } };
  loggedInUser.next(record);
  expect(await shown()).toBe('in');
  // The content is rebuilt for a repeated record, so this would read "inin" if the old view
  // stayed.
  loggedInUser.next(record);
  expect(await shown()).toBe('in');
  loggedInUser.next({});
  expect(await shown()).toBe('out');
});
