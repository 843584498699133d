import { TestBed } from '@angular/core/testing';
import { expect, it } from 'vitest';
import { InteractionButtonComponent } from './interaction-button.component';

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
