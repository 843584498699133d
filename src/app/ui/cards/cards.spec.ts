/*
 * Renders the cards and picture components through `TestBed` and checks what ends up in the DOM.
 * `show` creates a component, sets its inputs and waits until it is stable; `read` turns a card
 * into a list of texts that can be compared with a table. Services are replaced by small stubs,
 * registered anew before each test. The `signedIn` signal and the `doNav` mock live outside the
 * tests and are shared by them: the signal is reset before each test, the mock only where its
 * calls are counted.
 */
import { Component, input, output, signal, type Type } from '@angular/core';
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { By } from '@angular/platform-browser';
import { provideTranslateService } from '@ngx-translate/core';
import { BehaviorSubject } from 'rxjs';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { NavWithParamsService } from '../../core/nav-with-params.service';
import type { Person } from '../../core/records/person';
import { defaultSettings, SETTINGS } from '../../core/settings';
import { SportService } from '../../core/sports/sport.service';
import { ThumbnailService } from '../../core/thumbnail.service';
import { OverlayService } from '../modal/overlay.service';
import { PAGE_PREVIEW } from '../page-preview';
import { SIGNED_IN_PERSON } from '../portrait.service';
import { CommunityProfileComponent } from './community-profile.component';
import { DrillCardComponent } from './drill-card.component';
import { ImagePreviewComponent } from './image-preview.component';
import { ProfileThumbComponent } from './profile-thumb.component';
import { SessionCardComponent } from './session-card.component';
import { SessionThumbComponent } from './session-thumb.component';

const host = 'https://kestrova.test';
/**
 * Provided as `SIGNED_IN_PERSON`, so a test can change the person after a component has rendered
 * and see whether the component follows.
 */
const signedIn = signal<Person | undefined>(undefined);
const doNav = vi.fn();

/**
 * Takes the place of the real page through `PAGE_PREVIEW`. Its selector must stay the one that
 * `preview` looks for below, and its output lets a test decide when a picture is finished.
 */
@Component({ selector: 'app-session-overview', template: '' })
class PagePreviewComponent {
  readonly sessionEntityId = input<number>();
  readonly sessionData = input<unknown>();
  readonly generateThumbnail = input(false);
  readonly inline = input(false);
  readonly newThumbnail = output<boolean>();
}

beforeEach(() => {
  signedIn.set(undefined);
  // The sport's name returns in the text "Hockey Coach" that a test below expects.
  const sportService = { currentSport: new BehaviorSubject({ sportName: 'Hockey' }) };
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: SETTINGS, useValue: defaultSettings(host) },
      { provide: SIGNED_IN_PERSON, useValue: signedIn },
      { provide: SportService, useValue: sportService },
      { provide: NavWithParamsService, useValue: { doNav } },
      { provide: ThumbnailService, useValue: { buildImageUrl: () => undefined } },
      { provide: OverlayService, useValue: {} },
      { provide: PAGE_PREVIEW, useValue: async () => PagePreviewComponent },
    ],
  });
});

async function show<T>(type: Type<T>, inputs: Record<string, unknown>) {
  const fixture: ComponentFixture<T> = TestBed.createComponent(type);
  // Goes through `setInput`, as signal inputs can't be assigned from outside.
  for (const [name, value] of Object.entries(inputs)) fixture.componentRef.setInput(name, value);
  await fixture.whenStable();
  return { fixture, element: fixture.nativeElement as HTMLElement };
}

/** Returns the texts of a card, with its stars as "4 of 5 stars". */
function read(element: HTMLElement): string[] {
  // The matches come in document order, whatever the order in the selector, so the expected lists
  // follow the layout of the card.
  const parts = element.querySelectorAll('h3, app-star-row, p, small');
  return [...parts].map((part) =>
    (part.ariaLabel ?? part.getAttribute('aria-label') ?? part.textContent ?? '')
      .replace(/\s+/g, ' ')
      .trim(),
  );
}

describe('a card', () => {
  // Each title and description differs, so the result tells which field was chosen. The rating of
  // 2.6 lies just above the limit of 2.5 and counts as three stars; a case below uses exactly 2.5
  // and expects "Not rated".
  const drill = {
    practiceTitle: '012 100 m <b>starts</b>',
    pracTitle: 'Press',
    title: 'Home',
    rating: 2.6,
    description: '<p>Long</p>',
    pracDescription: 'Short',
    categoryName: '010 Passing',
    category: 'Warm-ups',
  };
  // A rating of 0 is expected as "Not rated", whereas a sketch without the field shows no rating
  // at all. The description is longer than the 20 characters that a profile shows before the dots.
  const sketch = { title: 'Autosave 3', description: 'Two against one, then three', rating: 0 };
  const plan = {
    title: 'Own',
    publicTitle: 'Public',
    rating: 4,
    shortStory: 'Story',
    purpose: 'Why',
  };

  // Each row holds a component, its inputs and all the texts expected. In the first, "012" is
  // dropped as a leading number, but "100" stays because it belongs to the title.
  it.each<[Type<unknown>, Record<string, unknown>, string[]]>([
    [DrillCardComponent, { drill }, ['100 m starts', '3 of 5 stars']],
    [DrillCardComponent, { drill: { pracTitle: '123 P', rating: 2.5 } }, ['P', 'Not rated']],
    [
      DrillCardComponent,
      { drill, fromTop: true, showDescription: true, showCategory: true },
      ['Press', '3 of 5 stars', 'Short', 'Passing Warm-ups'],
    ],
    [
      DrillCardComponent,
      { drill, fromDrillHome: true, showDescription: true },
      ['Home', '3 of 5 stars', 'Long'],
    ],
    [DrillCardComponent, { sketch }, ['Autosave 3', 'Not rated']],
    [DrillCardComponent, { sketch: { title: 'No rating' } }, ['No rating']],
    [
      DrillCardComponent,
      { sketch, hasProfile: true, user: { fullName: 'Maya' } },
      ['Two against one, the...', 'Maya'],
    ],
    [SessionCardComponent, { session: plan }, ['Public', '4 of 5 stars', 'Story']],
    [SessionCardComponent, { session: { ...plan, rating: 2 }, myPlans: true }, ['Public', 'Why']],
    [
      SessionCardComponent,
      { session: { title: 'Own' }, showShortStory: false },
      ['Own', 'Not rated'],
    ],
    [SessionCardComponent, {}, []],
  ])('of type %o with the inputs %o shows %o', async (type, inputs, texts) => {
    expect(read((await show(type, inputs)).element)).toEqual(texts);
  });
});

it('enlarges the smaller picture of an upload if the whole one does not load', async () => {
  const sketchData = { customType: 'AWSU', imageSource: 'thumbnail/upload/x/goal.jpg' };
  const { fixture, element } = await show(ImagePreviewComponent, { sketchData });
  // The same `img` element stays in place when its address changes, so this reference can be
  // checked again after the error.
  const picture = element.querySelector('img')!;
  const { mediaHost } = defaultSettings(host);
  expect(picture.src).toBe(`${mediaHost}/thumbnail/upload/x/goal.jpg`);
  picture.dispatchEvent(new Event('error'));
  await fixture.whenStable();
  expect(picture.src).toBe(`${mediaHost}/thumbnail/upload/x/a.png`);
});

describe('a person', () => {
  const maya = { userAccountId: 7, fullName: 'Archived User', portraitSrc: '/old-120.jpg' };

  it('is shown with the latest picture, or with the default one until it loads', async () => {
    const { fixture, element } = await show(ProfileThumbComponent, { user: maya });
    const picture = element.querySelector('img')!;
    expect(picture.src).toBe(`${host}/old-80_thumb.jpg`);
    // Has the same `userAccountId` as `maya`, which is why this newer portrait is expected in
    // place of the one in the `user` input.
    const user = { userAccountId: 7, userName: 'maya', portraitSrc: '/new-120.jpg' };
    signedIn.set(user);
    await fixture.whenStable();
    expect(picture.src).toBe(`${host}/new-80_thumb.jpg`);
    picture.dispatchEvent(new Event('error'));
    await fixture.whenStable();
    // Reads the attribute, because the `src` property would return the relative address resolved
    // to an absolute one.
    expect(picture.getAttribute('src')).toBe('./assets/gfx/profilePic.png');
    // On a weak network, the device counts as online.
    const loads = class {
      onload?: () => void;
      /**
       * Reports success in a later task, so `onload` is found even if it is assigned after `src`.
       */
      set src(_: string) {
        setTimeout(() => this.onload?.());
      }
    };
    // Must be replaced before the `online` event, which sets off the new attempt.
    vi.stubGlobal('Image', loads);
    dispatchEvent(new Event('online'));
    await vi.waitFor(() => expect(picture.src).toBe(`${host}/new-80_thumb.jpg`));
    vi.unstubAllGlobals();
  });

  it.each([true, false])(
    'keeps a tap from reaching the card around it; clickable: %s',
    async (clickable) => {
      // The mock is shared by both cases: without this, the call from the clickable case would
      // still be counted in the other one.
      doNav.mockClear();
      const { element } = await show(CommunityProfileComponent, { user: maya, clickable });
      const outer = vi.fn();
      const card = document.createElement('div');
      // Puts the component inside a parent that listens for clicks, so a tap that bubbles too far
      // is noticed.
      card.append(element);
      card.addEventListener('click', outer);
      expect(element.querySelector('strong')?.textContent).toBe('Hockey Coach');
      element.querySelector('strong')?.click();
      expect(outer).not.toHaveBeenCalled();
      // Expects a single call with two arguments, the route parameters and the unchanged user, or
      // no call at all.
      expect(doNav.mock.calls).toEqual(clickable ? [[{ profile: 7 }, { user: maya }]] : []);
    },
  );
});

describe('the picture of a plan', () => {
  const preview = (element: HTMLElement) => element.querySelector('app-session-overview');

  it('is made if the plan has none, and the parent is notified', async () => {
    const session = { sessionEntityId: 12, directory: '' };
    const { fixture, element } = await show(SessionThumbComponent, {
      session,
      createIfEmpty: true,
    });
    const onNewThumbnail = vi.fn();
    fixture.componentInstance.newThumbnail.subscribe(onNewThumbnail);
    // The page's component comes from an async function, so it appears some time after the first
    // render.
    await expect.poll(() => preview(element)).not.toBeNull();
    await fixture.whenStable();
    const { componentInstance } = fixture.debugElement.query(By.directive(PagePreviewComponent));
    expect(componentInstance.sessionEntityId()).toBe(12);
    expect(componentInstance.generateThumbnail()).toBe(true);
    componentInstance.newThumbnail.emit(true);
    expect(onNewThumbnail).toHaveBeenCalledOnce();
    // Checked without waiting: the preview has to be gone as soon as the output has emitted.
    expect(preview(element)).toBeNull();

    // Each request makes one picture: later changes of the plan don't make another.
    fixture.componentRef.setInput('createIfEmpty', false);
    // A number rather than a flag, so that going from 1 to 2 can ask for another picture.
    fixture.componentRef.setInput('doNewThumbnail', 1);
    await expect.poll(() => preview(element)).not.toBeNull();
    // Kept to compare identity, as a preview that was made again would be a different element.
    const first = preview(element);
    fixture.componentRef.setInput('session', { ...session, title: 'New' });
    await fixture.whenStable();
    expect(preview(element)).toBe(first);
    fixture.componentRef.setInput('doNewThumbnail', 2);
    // Waits for an element that is neither missing nor the earlier one, which proves that a new
    // preview was made.
    await expect.poll(() => [null, first].includes(preview(element))).toBe(false);
  });

  it("is replaced by the icon of the file's type if it does not load", async () => {
    const session = {
      directory: '/s/1',
      resourceLocation: '/x/a.pdf',
      fileType: 'aws-application/pdf',
    };
    const { fixture, element } = await show(SessionThumbComponent, { session });
    element.querySelector('img')?.dispatchEvent(new Event('error'));
    await fixture.whenStable();
    // Lists all children, so the test also fails if the broken picture stays beside the icon.
    expect([...element.children].map(({ localName }) => localName)).toEqual(['app-icon']);
  });
});
