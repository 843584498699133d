/*
 * Tests when the list of recent plans appears by itself, when it stays open and when just its
 * button is shown. A small frame hosts the component with its button, and simple classes replace
 * the plan list, its service and Ionic's popover. A test reports a change through report(), moves
 * the fake clock with after() and reads the component's signals. The steps are split where change
 * detection has to run before the next timer can start.
 */
import { NgTemplateOutlet } from '@angular/common';
import {
  Component,
  contentChild,
  effect,
  type ElementRef,
  input,
  output,
  signal,
  TemplateRef,
  viewChild,
} from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { By } from '@angular/platform-browser';
import { ModalController } from '@ionic/angular/modal-controller';
import { PopoverController } from '@ionic/angular/popover-controller';
import { BehaviorSubject } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { UserAccountService } from '../../../account/user-account.service';
import { FirstPageService } from '../../../core/first-page.service';
import { sleep } from '../../../core/timing';
import { openParts } from '../../../ui/open-parts';
import { FRAME_SECTIONS } from '../../sections';
import { RecentsComponent } from './recents.component';

/**
 * Set by the constructor of PlanList, so a test can call it only after open() has loaded the list.
 */
let report: (isNews?: boolean) => void;
const loadPlans = vi.fn();

class RecentPlans {
  readonly loadPlans = loadPlans;
}

/** Another popover over the page. */
let popover: object | undefined;

@Component({ template: 'Plans' })
class PlanList {
  readonly user = input<unknown>();
  readonly inPop = input(false);
  readonly recentChanges = output<boolean>();
  constructor() {
    // Emits true unless told otherwise; false is for plans that were loaded without being news.
    report = (isNews = true) => this.recentChanges.emit(isNews);
  }
}

/** Time in ms that a popover takes to close. */
const CLOSING_MS = 300;

/** Keeps its content mounted, as Ionic's popover does. */
@Component({
  selector: 'ion-popover',
  imports: [NgTemplateOutlet],
  template: `<ng-container [ngTemplateOutlet]="content()" />`,
})
class Popover {
  readonly content = contentChild.required(TemplateRef);
  readonly isOpen = input(false);
  readonly event = input<unknown>();
  readonly side = input('');
  readonly arrow = input(true);
  readonly keepContentsMounted = input(false);
  readonly willPresent = output<void>();
  readonly willDismiss = output<void>();
  readonly didDismiss = output<void>();
  private wasOpen = false;
  /** Opening and closing run one after the other. */
  private last = Promise.resolve();

  constructor() {
    effect(() => {
      const isOpen = this.isOpen();
      // The effect also runs at the start, when the popover is closed and was closed before;
      // nothing may be emitted then.
      if (isOpen === this.wasOpen) return;
      this.wasOpen = isOpen;
      // Queued behind the running change, so a popover that is reopened while closing first emits
      // didDismiss and then willPresent, never mixed.
      this.last = this.last.then(() => (isOpen ? this.come() : this.go()));
    });
  }

  private come(): void {
    this.willPresent.emit();
  }

  private async go(): Promise<void> {
    // Closing takes 300 ms in all: willDismiss comes after 150 ms and didDismiss after another 150
    // ms.
    await sleep(CLOSING_MS / 2);
    this.willDismiss.emit();
    await sleep(CLOSING_MS / 2);
    this.didDismiss.emit();
  }
}

@Component({
  imports: [RecentsComponent],
  template: `
    <app-recents #recents [canAppear]="hasRoom" [button]="button()?.nativeElement" />
    @if (recents.rButVisible()) {
      <button #button (click)="recents.toggleRecents($event)">Recents</button>
    }
  `,
})
class Frame {
  /**
   * A plain field, so it has to be set before the first change detection, as open() does.
   */
  hasRoom = true;
  readonly button = viewChild<ElementRef<HTMLElement>>('button');
}

beforeEach(() => {
  // The test's page has no layout, so every element would count as invisible.
  HTMLElement.prototype.checkVisibility = () => true;
  vi.useFakeTimers();
  popover = undefined;
});

afterEach(() => {
  vi.useRealTimers();
  // Removes the frame and any focused input, which would count as typing in the next test.
  document.body.replaceChildren();
});

async function open(hasRoom = true) {
  // The mock is shared by all tests, so calls from an earlier one would be counted here.
  loadPlans.mockReset();
  TestBed.configureTestingModule({
    providers: [
      RecentPlans,
      { provide: FirstPageService, useValue: { isLoaded: signal(true), whole: Promise.resolve() } },
      { provide: ModalController, useValue: { getTop: async () => undefined } },
      { provide: PopoverController, useValue: { getTop: async () => popover } },
      {
        provide: UserAccountService,
        useValue: { loggedInUser: new BehaviorSubject({ user: { userAccountId: 1 } }) },
      },
      {
        provide: FRAME_SECTIONS,
        useValue: {
          pages: { recentPlans: async () => PlanList },
          services: { recentPlans: async () => RecentPlans },
        },
      },
    ],
  });
  // The component then renders the simple popover above, as both use the selector "ion-popover".
  TestBed.overrideComponent(RecentsComponent, { set: { imports: [Popover] } });
  await TestBed.compileComponents();
  const frame = TestBed.createComponent(Frame);
  frame.componentInstance.hasRoom = hasRoom;
  document.body.append(frame.nativeElement);
  // Timers and promises run first and the view follows. The second round lets promises that were
  // started by the first rendering settle and shows their result.
  const after = async (ms: number) => {
    await vi.advanceTimersByTimeAsync(ms);
    frame.detectChanges();
    await vi.advanceTimersByTimeAsync(0);
    frame.detectChanges();
  };
  // Waits until the list and its popover are loaded.
  for (const _ of ['asked for', 'there']) {
    await after(1);
    await vi.dynamicImportSettled();
  }
  await after(1);
  const list = frame.debugElement.query((node) => node.name === 'app-recents')
    .componentInstance as RecentsComponent;
  return { list, after, frame };
}

it('shows the list for a moment after several quick changes, and keeps its button', async () => {
  const { list, after } = await open();
  report();
  // The second change restarts the wait: 900 ms after it, 1500 ms after the first, the button is
  // still missing, and it appears at 1000 ms.
  await after(600);
  report();
  await after(900);
  expect(list.rButVisible()).toBe(false);
  await after(100);
  // The button has to be rendered before the list can open beside it, hence a separate step.
  await after(100);
  expect(list.showRecents()).toBe(true);
  await after(1500);
  expect(list.showRecents()).toBe(false);
  expect(list.rButVisible()).toBe(true);
});

it('stays open once the user has touched it, even if the plans change', async () => {
  const { list, after, frame } = await open();
  report();
  await after(1000);
  await after(100);
  const inside = frame.nativeElement.querySelector('ion-popover div');
  // A complete touch, so that the list stays open because it was used and not because a finger is
  // still on it.
  for (const sign of ['pointerdown', 'pointerup']) inside.dispatchEvent(new Event(sign));
  await after(3000);
  expect(list.showRecents()).toBe(true);
  report();
  await after(3000);
  expect(list.showRecents()).toBe(true);
});

it('loads the plans each time the user opens it, and shows a change only once', async () => {
  const { list, after, frame } = await open();
  report();
  await after(1000);
  await after(3000);
  // The list that appeared by itself shows plans that are already there; loading is for opening by
  // the user.
  expect(loadPlans).not.toHaveBeenCalled();
  const button = frame.nativeElement.querySelector('button');
  for (const times of [1, 2]) {
    button.click();
    await after(600);
    expect(loadPlans).toHaveBeenCalledTimes(times);
    // Reported while the user has the list open, so the change has been seen and must not bring
    // the list back after closing.
    report();
    button.click();
    await after(400);
  }
  await after(3000);
  expect(list.showRecents()).toBe(false);
});

it('can be closed by the Back button before it has opened', async () => {
  const { list, after, frame } = await open();
  list.open(frame.nativeElement);
  frame.detectChanges();
  // Taken before any time has passed, so the popover has been asked to open but has not yet come.
  const [close] = openParts(null);
  close();
  await after(1000);
  expect(list.showRecents()).toBe(false);
});

it('shows only its button where there is no room', async () => {
  const { list, after } = await open(false);
  report();
  await after(5000);
  expect([list.rButVisible(), list.showRecents()]).toEqual([true, false]);
});

// The argument false makes the difference to the first test: the button comes, but the list
// doesn't open, although there is room.
it('shows only its button for plans that were loaded before the window became wider', async () => {
  const { list, after } = await open();
  report(false);
  await after(5000);
  expect([list.rButVisible(), list.showRecents()]).toEqual([true, false]);
});

it.each(['a popover', 'typing'])('shows only its button during %s', async (occupation) => {
  const { list, after } = await open();
  if (occupation === 'typing') {
    // A focused input is what counts as typing; the popover case instead changes what the
    // controller returns as its top popover.
    const field = document.body.appendChild(document.createElement('input'));
    field.focus();
  } else {
    popover = {};
  }
  report();
  await after(1000);
  await after(100);
  expect([list.rButVisible(), list.showRecents()]).toEqual([true, false]);
});

it('stays open for a user who presses its button as soon as it appears', async () => {
  const { list, after } = await open();
  report();
  await after(1000);
  // Called right when the button appears, before the list has opened by itself. The press must
  // count as opening and must also keep the list from closing after its moment.
  list.toggleRecents(new Event('click'));
  await after(3000);
  expect(list.showRecents()).toBe(true);
});

it('opens again for a user who presses its button while it is closing', async () => {
  const { list, after, frame } = await open();
  report();
  await after(1000);
  await after(100);
  await after(1500);
  expect(list.showRecents()).toBe(false);
  // showRecents is already false, but the popover still needs its 300 ms to close, so this request
  // falls into the closing.
  list.toggleRecents(new Event('click'));
  await after(CLOSING_MS);
  expect(list.showRecents()).toBe(true);
  const shown: Popover = frame.debugElement.query(By.directive(Popover)).componentInstance;
  // A popover can also close without the component asking for it; its event has to bring the
  // signal back in line.
  shown.willDismiss.emit();
  expect(list.showRecents()).toBe(false);
});
