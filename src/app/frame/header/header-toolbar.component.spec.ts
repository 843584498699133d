/*
 * Checks which heading the header shows and which buttons it has, by reading the rendered page.
 * Each test goes through open(), which sets up the module, creates the component with the given
 * inputs and returns helpers to change inputs and to read the result. The real ContentService is
 * used, so a heading published in a test takes the same way as one from the frame.
 */
import { CUSTOM_ELEMENTS_SCHEMA } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ModalController } from '@ionic/angular/modal-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { BehaviorSubject } from 'rxjs';
import { expect, it } from 'vitest';
import { UserAccountService } from '../../account/user-account.service';
import { ContentService } from '../content.service';
import { HeaderToolbarComponent } from './header-toolbar.component';

function open(inputs: Record<string, unknown>) {
  TestBed.configureTestingModule({
    providers: [
      { provide: ModalController, useValue: {} },
      { provide: NavController, useValue: {} },
      {
        provide: UserAccountService,
        useValue: { loggedInUser: new BehaviorSubject({}) },
      },
    ],
  });
  // Without the imports, the child components stay plain unknown elements, which the schema
  // permits, so their own dependencies need no providers here.
  TestBed.overrideComponent(HeaderToolbarComponent, {
    set: { imports: [], schemas: [CUSTOM_ELEMENTS_SCHEMA] },
  });
  const header = TestBed.createComponent(HeaderToolbarComponent);
  const set = (name: string, value: unknown) => {
    // Change detection runs after each input, so that the component sees every change by itself
    // and can tell which one came last.
    header.componentRef.setInput(name, value);
    header.detectChanges();
  };
  for (const [name, value] of Object.entries(inputs)) set(name, value);
  header.detectChanges();
  const page: HTMLElement = header.nativeElement;
  return {
    set,
    content: TestBed.inject(ContentService),
    title: () => {
      header.detectChanges();
      const element = page.querySelector('.heading');
      // An image in the heading counts as the logo, whatever text is beside it.
      return element?.querySelector('img') ? 'the logo' : element?.textContent?.trim();
    },
    buttons: () => [...page.querySelectorAll('.end button')].map((one) => one.ariaLabel),
  };
}

it("shows the frame's heading or its own title, whichever changed last", () => {
  const { title, content, set } = open({ title: 'Answers' });
  expect(title()).toBe('Answers');
  content.setHeading('Trending');
  expect(title()).toBe('Trending');
  set('title', 'Drills');
  expect(title()).toBe('Drills');
  // The text is the same as the last one published, but it still replaces the title, because the
  // component wraps each published text in a new object and compares the objects.
  content.setHeading('Trending');
  expect(title()).toBe('Trending');
  content.setHeading('');
  expect(title()).toBe('the logo');
});

it.each([
  { title: undefined, shown: 'the logo' },
  { title: '_blank', shown: '' },
])('shows "$shown" for the title $title', ({ title, shown }) => {
  expect(open({ title }).title()).toBe(shown);
});

it('shows a close button instead of the search button', () => {
  expect(open({ showClose: true }).buttons()).toEqual(['Close']);
  // open() configures the test module again, which Angular refuses once the module has created
  // something.
  TestBed.resetTestingModule();
  expect(open({}).buttons()).toEqual(['Search']);
});
