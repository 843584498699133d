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

it.each(['at once', 'in two steps'])(
  'shows each change of a page whose texts the browser replaces %s',
  async (way) => {
    TestBed.configureTestingModule({ providers: [provideTranslatedTexts()] });
    const plan = TestBed.createComponent(PlanComponent);
    const page: HTMLElement = plan.nativeElement;
    document.body.append(page);
    const { name, rows, isOpen } = plan.componentInstance;
    const textsIn = (place: Node) => {
      const walker = document.createTreeWalker(place, NodeFilter.SHOW_TEXT);
      const texts: Text[] = [];
      while (walker.nextNode()) texts.push(walker.currentNode as Text);
      return texts.filter(({ data }) => data.trim());
    };
    const translate = async () => {
      for (const text of textsIn(page)) {
        if (text.parentElement?.localName === 'font') continue;
        const translation = document.createElement('font');
        translation.textContent = text.data.toUpperCase();
        if (way === 'at once') text.replaceWith(translation);
        else {
          text.before(translation);
          text.remove();
        }
      }
      await plan.whenStable();
    };
    const shown = () => page.textContent.replace(/\s+/g, ' ').trim();

    await plan.whenStable();
    await translate();
    expect(shown()).toBe('PLAN: 3 RONDO, GATES, RELAY, CLOSED');
    rows.set(['Relay', 'Press', 'Rondo']);
    isOpen.set(true);
    await plan.whenStable();
    await translate();
    expect(shown()).toBe('PLAN: 3 RELAY, PRESS, RONDO, OPEN');
    name.set('Match');
    rows.set(['Rondo']);
    await plan.whenStable();
    expect(shown()).toMatch(/^Match: 1 rondo, open$/i);

    // The user asks for the original, which the browser writes into new texts.
    await translate();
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
