import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { expect, it, vi } from 'vitest';
import { AlertService } from '../../core/alert.service';
import { leaveStack } from '../detail-stack';
import { askBeforeLoss, closeByKey } from './own-overlay';

const close = vi.fn();

@Component({ template: '' })
class TeamComponent {
  constructor() {
    closeByKey(close);
  }
}

it('closes a dialog by Escape, unless another one lies over it', () => {
  const page = document.createElement('div');
  page.innerHTML = '<ion-modal style="z-index: 1"></ion-modal>';
  document.body.append(page);
  const dialog = TestBed.createComponent(TeamComponent);
  page.querySelector('ion-modal')?.append(dialog.nativeElement);
  const press = () => document.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }));

  page.insertAdjacentHTML('beforeend', '<ion-alert style="z-index: 2"></ion-alert>');
  press();
  expect(close).not.toHaveBeenCalled();
  page.querySelector('ion-alert')?.remove();
  // Messages with the class "glimpse" close by themselves and don't count as dialogs.
  page.insertAdjacentHTML('beforeend', '<ion-loading class="glimpse" style="z-index: 3">');
  press();
  expect(close).toHaveBeenCalledOnce();

  // As Ionic does: the press that reaches our listener has already closed the upper dialog.
  page.insertAdjacentHTML('beforeend', '<ion-alert style="z-index: 2"></ion-alert>');
  const alert = page.querySelector('ion-alert')!;
  alert.addEventListener('keydown', () => (alert.style.pointerEvents = 'none'));
  const pressInAlert = () =>
    alert.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }));
  pressInAlert();
  expect(close).toHaveBeenCalledOnce();
  pressInAlert();
  expect(close).toHaveBeenCalledTimes(2);

  dialog.destroy();
  press();
  expect(close).toHaveBeenCalledTimes(2);
  page.remove();
});

@Component({ template: '' })
class CommentComponent {
  text = '';

  constructor() {
    askBeforeLoss(() => !!this.text, 'sent');
  }
}

it('asks about the text in each card of a dialog, also after another card has gone', async () => {
  const confirm = vi.spyOn(TestBed.inject(AlertService), 'confirm').mockResolvedValue(false);
  const dialog = Object.assign(document.createElement('ion-modal'), {
    canDismiss: true as unknown,
  });
  const cards = [1, 2, 3].map(() => {
    const card = TestBed.createComponent(CommentComponent);
    dialog.append(card.nativeElement);
    card.detectChanges();
    return card;
  });
  const mayClose = () => (dialog.canDismiss as () => Promise<boolean>)();
  cards[0].destroy();
  expect(await mayClose()).toBe(true);
  cards[2].componentInstance.text = 'Great warm-up';
  expect(await mayClose()).toBe(false);
  expect(confirm).toHaveBeenCalledOnce();
});

it('asks about the text on a page of a dialog before a step back closes the page', async () => {
  const confirm = vi.spyOn(TestBed.inject(AlertService), 'confirm').mockResolvedValueOnce(false);
  confirm.mockResolvedValue(true);
  const dialog = document.createElement('ion-modal');
  const pop = vi.fn().mockResolvedValue(true);
  const stack = Object.assign(document.createElement('ion-nav'), { pop });
  dialog.append(stack);
  const [below, above] = [1, 2].map(() => {
    const page = TestBed.createComponent(CommentComponent);
    stack.append(page.nativeElement);
    page.detectChanges();
    return page;
  });
  const goBack = async () => {
    leaveStack(stack, 'pop');
    leaveStack(stack, 'pop');
    await new Promise((resolve) => setTimeout(resolve));
  };
  // The page below stays.
  below.componentInstance.text = 'Ada';
  above.componentInstance.text = '1 High Street';
  await goBack();
  expect(pop).not.toHaveBeenCalled();
  await goBack();
  expect(pop).toHaveBeenCalledOnce();
  expect(confirm).toHaveBeenCalledTimes(2);
});
