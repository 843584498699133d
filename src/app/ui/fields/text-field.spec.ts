/*
 * Runs the text field and the text box inside real signal forms and checks when their state
 * reaches the page. One test follows a letter and Enter without a pause up to the form's button;
 * the other takes both kinds of field through typing, leaving and a text that is too long.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { form, FormField, required } from '@angular/forms/signals';
import { expect, it } from 'vitest';
import { textLength } from '../text-length';
import { TextBoxComponent } from './text-box.component';
import { TextFieldComponent } from './text-field.component';

@Component({
  imports: [FormField, TextFieldComponent],
  template: `
    <app-text-field label="Name" [formField]="form.name" />
    <button [disabled]="form().invalid()">Send</button>
  `,
})
class FormComponent {
  /**
   * The empty name is invalid, so the button starts out disabled.
   */
  protected readonly form = form(signal({ name: '' }), ({ name }) => required(name));
}

it("enables the form's button in time when Enter follows right after the last letter", async () => {
  const fixture = TestBed.createComponent(FormComponent);
  await fixture.whenStable();
  const page: HTMLElement = fixture.nativeElement;
  const [field, button] = [page.querySelector('input')!, page.querySelector('button')!];
  field.value = 'Ana';
  field.dispatchEvent(new Event('input'));
  expect(button.disabled).toBe(true);
  // Nothing is awaited since the input event, so the button can only change through the tick that
  // the field runs on Enter.
  field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }));
  expect(button.disabled).toBe(false);
});

@Component({
  imports: [FormField, TextBoxComponent, TextFieldComponent],
  template: `
    <app-text-field label="Title" [formField]="form.title" />
    <app-text-box label="Text" [formField]="form.text" />
  `,
})
class LengthsComponent {
  protected readonly form = form(signal({ title: '', text: '' }), ({ title, text }) => {
    textLength(title, 'Title', 4, 20);
    textLength(text, 'Text', 4, 20);
  });
}

it('shows messages from the first letter on, but screen readers read them after the field', async () => {
  const fixture = TestBed.createComponent(LengthsComponent);
  await fixture.whenStable();
  const page: HTMLElement = fixture.nativeElement;
  for (const field of page.querySelectorAll<HTMLInputElement>('input, textarea')) {
    // The first match is the messages' outer element, which exists even before there is a message.
    const messages = field.closest('app-text-field, app-text-box')!.querySelector('[aria-live]')!;
    const isRead = () =>
      !messages.querySelector('[aria-live=off]') && field.hasAttribute('aria-describedby');
    // The input handler counts as typing only if the field has the focus.
    field.focus();
    // Spaces at the ends don't count.
    field.value = 'A    ';
    // The raw text has 5 characters and would reach the minimum of 4; without its spaces only 1 is
    // left.
    field.dispatchEvent(new Event('input'));
    await fixture.whenStable();
    expect(messages.textContent).toContain('must be longer than 3 characters');
    expect(isRead()).toBe(false);
    field.blur();
    await fixture.whenStable();
    expect(messages.textContent).toContain('must be longer than 3 characters');
    expect(isRead()).toBe(true);
    // 23 characters exceed the limit of 20. The field has been left, so this message appears
    // without the typing state.
    field.value = 'Twenty-three characters';
    field.dispatchEvent(new Event('input'));
    await fixture.whenStable();
    expect(messages.textContent).toContain('must be shorter than 20 characters');
  }
});
