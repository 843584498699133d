/*
 * Checks that an edit made through `shownRecord` outlives the page component, with a tiny host
 * whose template reads the returned signal.
 */
import { Component, input } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { expect, it } from 'vitest';
import { shownRecord } from './shown-record';

interface Item {
  title: string;
}

@Component({ template: '{{ shown().title }}' })
class PageComponent {
  readonly item = input.required<Item>();
  readonly shown = shownRecord(this.item);
}

function draw(item: Item) {
  const fixture = TestBed.createComponent(PageComponent);
  fixture.componentRef.setInput('item', item);
  fixture.detectChanges();
  return fixture;
}

it('shows what was changed in an item when its page is drawn again, but not in others', () => {
  // Both titles are equal on purpose: edits are remembered per object, not per content.
  const [first, second] = [{ title: 'Press' }, { title: 'Press' }];
  const page = draw(first);
  page.componentInstance.shown.set({ title: 'High press' });
  // Runs the effect that stores the edit; destroying the page first would lose it.
  page.detectChanges();
  page.destroy();
  expect(draw(first).nativeElement.textContent).toBe('High press');
  expect(draw(second).nativeElement.textContent).toBe('Press');
});
