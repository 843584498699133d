import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { defaultSettings } from '../../core/settings';
import { ToastService } from '../../core/toast.service';
import { OverlayService } from '../modal/overlay.service';
import { ShareButtonsComponent } from './share-buttons.component';
import { isInView, shareLinks } from './share-links';
import { ShareService } from './share.service';

const url = 'https://kestrova.test/drills/a?b=1&c';
const options = { title: 'Press & run', description: 'Press & run - two against one', url };

const open = vi.fn();
const dismiss = vi.fn();
const presentToast = vi.fn();

beforeEach(() => {
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: OverlayService, useValue: { open } },
      { provide: ToastService, useValue: { presentToast } },
    ],
  });
});

afterEach(() => {
  vi.clearAllMocks();
  Reflect.deleteProperty(navigator, 'share');
  Reflect.deleteProperty(navigator, 'clipboard');
});

function browserHas(name: 'share' | 'clipboard', value: unknown): void {
  Object.defineProperty(navigator, name, { value, configurable: true });
}

describe('sharing', () => {
  const aborted = new DOMException('The user said no', 'AbortError');

  it.each([
    ['the share sheet did it', () => Promise.resolve(), undefined, { panel: 0, shares: 1 }],
    ['its user cancelled', () => Promise.reject(aborted), undefined, { panel: 0, shares: 0 }],
    [
      'the panel did it',
      () => Promise.reject(new Error()),
      { didShare: true },
      { panel: 1, shares: 1 },
    ],
    ['the panel was closed', undefined, undefined, { panel: 1, shares: 0 }],
  ])('tells the caller whether the link was shared when %s', async (_, share, data, expected) => {
    if (share) browserHas('share', share);
    open.mockResolvedValue({ data });
    const onShared = vi.fn();
    TestBed.inject(ShareService).shareWithOptions(options, { url }, onShared);
    if (expected.panel) await expect.poll(() => open).toHaveBeenCalled();
    // As long as an unwanted panel would need to open.
    await import('./share-buttons.component');
    await new Promise((resolve) => setTimeout(resolve));
    expect({ panel: open.mock.calls.length, shares: onShared.mock.calls.length }).toEqual(expected);
  });
});

describe('the panel', () => {
  function openPanel(): HTMLElement {
    const fixture = TestBed.createComponent(ShareButtonsComponent);
    fixture.nativeElement.closest = () => ({ dismiss });
    const { description: text, title } = options;
    const shareOptions = { title, text, url, dialogTitle: title, toClipboard: { url } };
    fixture.componentRef.setInput('shareOptions', shareOptions);
    fixture.detectChanges();
    return fixture.nativeElement;
  }

  it('says that a link was copied only if it was, and otherwise selects it', async () => {
    const writeText = vi
      .fn()
      .mockRejectedValueOnce(new Error('denied'))
      .mockResolvedValue(undefined);
    browserHas('clipboard', { writeText });
    const panel = openPanel();
    const select = vi.spyOn(panel.querySelector('input')!, 'select');
    const copy = panel.querySelector<HTMLElement>('.copy button')!;
    copy.click();
    await expect.poll(() => presentToast).toHaveBeenCalledTimes(1);
    expect(presentToast.mock.lastCall?.[0]).toContain('could not be copied');
    expect(select).toHaveBeenCalled();
    copy.click();
    await expect.poll(() => presentToast).toHaveBeenLastCalledWith('copiedToClipboard');
    expect(writeText).toHaveBeenLastCalledWith(url);
  });

  it('closes on Escape, and reports a share when the user follows one of its links', () => {
    const link = openPanel().querySelector<HTMLElement>('.social-sharing a')!;
    document.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }));
    expect(dismiss).toHaveBeenLastCalledWith(undefined);
    link.addEventListener('click', (event) => event.preventDefault());
    link.click();
    expect(dismiss).toHaveBeenLastCalledWith({ didShare: true });
  });
});

it('keeps special characters in the titles and addresses of its links', () => {
  const settings = defaultSettings('https://kestrova.test');
  const links = shareLinks({ title: options.title, text: options.description, url }, settings);
  const read = (index: number) => Object.fromEntries(new URL(links[index].href).searchParams);
  expect(read(0)).toEqual({ subject: 'Press & run', body: `${options.description}\n${url}` });
  expect(read(1)).toEqual({ u: url });
  expect(read(2)).toEqual({ text: 'Press & run', url, via: 'corvane' });
  expect(read(4)).toEqual({ text: `${options.description}\n${url}` });
});

it.each([
  { was: true, scrolled: 401, offsetOveride: 0, isShown: false },
  { was: false, scrolled: 99, offsetOveride: 0, isShown: true },
  { was: false, scrolled: 200, offsetOveride: 0, isShown: false },
  { was: true, scrolled: 301, offsetOveride: 300, isShown: false },
  { was: false, scrolled: 0, offsetOveride: 300, isShown: false },
])('finds whether its buttons are in view: %o', ({ was, scrolled, offsetOveride, isShown }) => {
  const panel = { top: 100, height: 300, startPosition: 100, offsetOveride };
  expect(isInView(was, scrolled, panel)).toBe(isShown);
});
