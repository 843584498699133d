/*
 * Checks which labels, hint and dots the button shows for different users and inputs. The account
 * service is replaced by a stub that returns the current value of `user`, and the component reads
 * it once while it is created. A test that needs another user therefore has to assign `user`
 * before `createComponent`.
 */
import { TestBed } from '@angular/core/testing';
import { beforeEach, expect, it } from 'vitest';
import { UserAccountService } from '../../account/user-account.service';
import { InteractionButtonComponent } from './interaction-button.component';

let user: object;

beforeEach(() => {
  user = {};
  TestBed.configureTestingModule({
    providers: [{ provide: UserAccountService, useValue: { currentUser: () => ({ user }) } }],
  });
});

it('offers pupils only what their menu has', async () => {
  user = { isStudentUser: true };
  const fixture = TestBed.createComponent(InteractionButtonComponent);
  fixture.componentRef.setInput('drillId', 5);
  await fixture.whenStable();
  expect(fixture.nativeElement.textContent.trim()).toBe('USE IT');
});

// The hint needs `tryMe` without a draft or plan: `tryMe` with `hasDraft` gives one dot and no
// hint.
it.each([
  ['a newcomer', { tryMe: true }, true, 0],
  ['a newcomer with an open question', { tryMe: true, hasDraft: true }, false, 1],
  ['a newcomer with a waiting plan', { tryMe: true, hasPlan: true }, false, 1],
  ['a user with both', { hasDraft: true, hasPlan: true }, false, 2],
])('shows the right hint and dots to %s', async (_who, inputs, isInvited, dots) => {
  const fixture = TestBed.createComponent(InteractionButtonComponent);
  for (const [name, value] of Object.entries({ drillId: 5, ...inputs })) {
    fixture.componentRef.setInput(name, value);
  }
  await fixture.whenStable();
  const host: HTMLElement = fixture.nativeElement;
  expect(host.textContent.includes('TRY ME')).toBe(isInvited);
  expect(host.querySelectorAll('.dot')).toHaveLength(dots);
});
