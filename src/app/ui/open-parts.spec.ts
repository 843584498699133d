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

it('a step back closes an open editor, but not one that has closed a moment ago', () => {
  const fixture = TestBed.createComponent(Editor);
  fixture.detectChanges();
  const { close } = fixture.componentInstance;
  expect(openParts(null)).toEqual([close]);
  // The step back comes so soon that the closed editor is still drawn.
  close();
  expect(openParts(null)).toEqual([]);
});

@Component({ template: '' })
class Menu {
  readonly close = () => undefined;

  constructor() {
    closeOnBack(() => true, this.close, { coversPage: true });
  }
}

it('a step back closes a menu over the page before an editor that opened later', () => {
  const [menu, editor] = [Menu, Editor].map((type) => {
    const fixture = TestBed.createComponent<Menu | Editor>(type);
    fixture.detectChanges();
    return fixture.componentInstance;
  });
  expect(openParts(null)).toEqual([menu.close, editor.close]);
});
