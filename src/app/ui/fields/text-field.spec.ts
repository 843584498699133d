import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { form, FormField, required } from '@angular/forms/signals';
import { expect, it } from 'vitest';
import { TextFieldComponent } from './text-field.component';

@Component({
  imports: [FormField, TextFieldComponent],
  template: `
    <app-text-field label="Name" [formField]="form.name" />
    <button [disabled]="form().invalid()">Send</button>
  `,
})
class FormComponent {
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
  field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }));
  expect(button.disabled).toBe(false);
});
