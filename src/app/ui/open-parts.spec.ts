/*
 * Checks which close functions `openParts` returns, and in what order, for components that
 * register by `closeOnBack`. `detectChanges` has to run first, because an effect adds them to the
 * list.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { closeOnBack, openParts } from './open-parts';

@Component({ template: '' })
class Editor {
  readonly isOpen = signal(true);
  readonly close = () => this.isOpen.set(false);

  constructor() {
    closeOnBack(this.isOpen, this.close);
  }
}

it('Back closes an open editor, but not one that has closed a moment ago', () => {
  const fixture = TestBed.createComponent(Editor);
  fixture.detectChanges();
  const { close } = fixture.componentInstance;
  expect(openParts(null)).toEqual([close]);
  // Back is pressed so soon that the closed editor is still rendered.
  close();
  // Without another `detectChanges` the editor is still listed; only the `isOpen` check leaves it
  // out.
  expect(openParts(null)).toEqual([]);
});

@Component({ template: '' })
class Menu {
  readonly close = () => undefined;

  constructor() {
    closeOnBack(() => true, this.close, { coversPage: true });
  }
}

it('Back closes a menu over the page before an editor that opened later', () => {
  const [menu, editor] = [Menu, Editor].map((type) => {
    const fixture = TestBed.createComponent<Menu | Editor>(type);
    fixture.detectChanges();
    return fixture.componentInstance;
  });
  // The later editor comes first in the list, but `coversPage` sorts the menu before it.
  expect(openParts(null)).toEqual([menu.close, editor.close]);
});
