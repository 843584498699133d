/*
 * Drives a small list through the renderer wrapper and checks where the focus ends up. The steps
 * share one list and one last used element, so their order matters. The focus moves only after a
 * template change has finished, so the checks on rows poll for it.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { expect, it } from 'vitest';
import { sleep } from '../timing';
import { provideKeptFocus } from './kept-focus';
import { trackLastUsedElement } from './last-used-element';

@Component({
  template: `
    @for (row of rows(); track row) {
      <p>
        <button>{{ row }}</button>
      </p>
    }
    <button class="save" [disabled]="isSaving()">Save</button>
  `,
})
class ListComponent {
  readonly rows = signal(['Rondo', 'Gates', 'Relay']);
  readonly isSaving = signal(false);
}

it('keeps the focus when its row moves or is removed, and while its button is busy', async () => {
  // The test page has no layout.
  HTMLElement.prototype.checkVisibility = function () {
    return this.isConnected;
  };
  trackLastUsedElement();
  TestBed.configureTestingModule({ providers: [provideKeptFocus()] });
  const list = TestBed.createComponent(ListComponent);
  document.body.append(list.nativeElement);
  await list.whenStable();
  const focusedText = () => document.activeElement?.textContent;
  const change = async (...rows: string[]) => {
    list.componentInstance.rows.set(rows);
    await list.whenStable();
  };

  list.nativeElement.querySelector('button').focus();
  await change('Gates', 'Relay', 'Rondo');
  await expect.poll(focusedText).toBe('Rondo');
  await change('Gates', 'Rondo', 'Relay');
  // Rondo's row is gone, so the search starts after the Gates row and takes Relay.
  await change('Gates', 'Relay');
  await expect.poll(focusedText).toBe('Relay');
  // On a slow device, a list may draw a missing row again only after a while.
  await sleep(700);
  // A missing row is looked for every 300 ms, up to 5 times. After 700 ms two checks have failed,
  // and the third, at about 900 ms, finds Rondo.
  await change('Gates', 'Rondo', 'Relay');
  await expect.poll(focusedText).toBe('Rondo');

  // Some browsers focus an element around a pressed button instead.
  list.nativeElement.tabIndex = -1;
  list.nativeElement.focus();
  // `click()` leaves the focus on the list, while Rondo, at index 1, becomes the last used
  // element. Removing its row must blur the list first, because only a lost focus is restored.
  list.nativeElement.querySelectorAll('button')[1].click();
  await change('Gates', 'Relay');
  await expect.poll(focusedText).toBe('Relay');

  const save: HTMLButtonElement = list.nativeElement.querySelector('.save');
  save.focus();
  list.componentInstance.isSaving.set(true);
  await list.whenStable();
  expect([document.activeElement, save.ariaDisabled]).toEqual([save, 'true']);
  list.componentInstance.isSaving.set(false);
  await list.whenStable();
  expect(save.ariaDisabled).toBeNull();
});
