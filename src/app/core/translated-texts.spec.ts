/*
 * Takes one component through the same changes for each way in which a browser may replace texts.
 * Capitals play the translation, so a text with small letters is one that still has to be
 * translated. Between the steps the test waits for Angular, which also lets the observer of
 * removed nodes do its work.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { expect, it } from 'vitest';
import { provideTranslatedTexts } from './translated-texts';

@Component({
  template: `
    <h1>{{ name() }}: {{ rows().length }}</h1>
    <p>
      @for (row of rows(); track row) {
        {{ row }},
      }
      @if (isOpen()) {
        open
      } @else {
        closed
      }
    </p>
  `,
})
class PlanComponent {
  readonly name = signal('Plan');
  readonly rows = signal(['Rondo', 'Gates', 'Relay']);
  readonly isOpen = signal(false);
}

const fontFor = (text: Text): HTMLElement => {
  const font = document.createElement('font');
  font.textContent = text.data.toUpperCase();
  return font;
};

/** How browsers replace the texts of an element. */
const WAYS: Record<string, (text: Text) => void> = {
  'by an element at once': (text) => text.replaceWith(fontFor(text)),
  'by an element in two steps': (text) => {
    // For a moment both stand on the page, the translation in front of its text.
    text.before(fontFor(text));
    text.remove();
  },
  'by other texts': (text) => {
    // The place is read first, because a removed text no longer knows its parent or neighbour.
    const { parentNode, nextSibling } = text;
    text.remove();
    parentNode!.insertBefore(new Text(text.data.toUpperCase()), nextSibling);
  },
  'in place': (text) => void (text.data = text.data.toUpperCase()),
  'by one text for all, without the comments between them': (text) => {
    const parent = text.parentNode;
    // An earlier text of the same parent has already taken in this one's words and removed it.
    if (!parent) return;
    text.data = parent.textContent!.toUpperCase();
    for (const node of [...parent.childNodes]) node.remove();
    parent.append(text);
  },
};

it.each(Object.keys(WAYS))(
  'shows each change of a page whose texts the browser replaces %s',
  async (way) => {
    TestBed.configureTestingModule({ providers: [provideTranslatedTexts()] });
    const plan = TestBed.createComponent(PlanComponent);
    const page: HTMLElement = plan.nativeElement;
    // The observer watches the body, so a page outside it would go unnoticed.
    document.body.append(page);
    const { name, rows, isOpen } = plan.componentInstance;
    const translate = async () => {
      const walker = document.createTreeWalker(page, NodeFilter.SHOW_TEXT);
      const texts: Text[] = [];
      // The texts are collected first, because replacing them during the walk would change the
      // tree under the walker.
      while (walker.nextNode()) texts.push(walker.currentNode as Text);
      for (const text of texts) if (/[a-z]/.test(text.data)) WAYS[way](text);
      await plan.whenStable();
    };
    const shown = () => page.textContent.replace(/\s+/g, ' ').trim();

    await plan.whenStable();
    await translate();
    expect(shown()).toBe('PLAN: 3 RONDO, GATES, RELAY, CLOSED');
    // One change covers every kind of move: "Gates" goes, "Press" is new, and "Relay" and "Rondo"
    // change places around it.
    rows.set(['Relay', 'Press', 'Rondo']);
    isOpen.set(true);
    await plan.whenStable();
    await translate();
    expect(shown()).toBe('PLAN: 3 RELAY, PRESS, RONDO, OPEN');
    name.set('Match');
    rows.set(['Rondo']);
    await plan.whenStable();
    // Case is ignored, because unchanged texts may still be translated, or be back in the
    // template's words where one text had replaced them all.
    expect(shown()).toMatch(/^Match: 1 rondo, open$/i);

    // The user asks for the original, which the browser writes into new texts.
    await translate();
    // Only the ways that use elements leave any here; for the others this loop does nothing.
    for (const font of page.querySelectorAll('font'))
      font.replaceWith(font.textContent.toLowerCase());
    await plan.whenStable();
    name.set('Camp');
    rows.set([]);
    isOpen.set(false);
    await plan.whenStable();
    expect(shown()).toBe('Camp: 0 closed');
    page.remove();
  },
);
