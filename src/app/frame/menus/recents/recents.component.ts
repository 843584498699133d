import {
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  input,
  inputBinding,
  outputBinding,
  resource,
  signal,
  untracked,
  viewChild,
  ViewContainerRef,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonPopover } from '@ionic/angular/ion-popover';
import { debounceTime, Subject } from 'rxjs';
import { keepBeside } from '../../../core/toolkit/keep-beside';
import { pause, released } from '../../../core/pause';
import { hasOwnWayBack } from '../../../ui/back-action.service';
import { type AnchorEvent, anchorAt } from '../../../ui/modal/anchor';
import { OverlayService } from '../../../ui/modal/overlay.service';
import { FRAME_SECTIONS } from '../../sections';
import { FirstPageService } from '../../../core/first-page.service';
import { injectUser } from '../../../account/signed-in';

/** How long the list shows itself after a change; ms. */
const GLIMPSE = 1500;

/**
 * The recent plans in a popover. When they change it opens by itself for a moment, at its button,
 * and closes again unless the user takes it up.
 */
@Component({
  selector: 'app-recents',
  imports: [IonPopover],
  template: `
    @defer (when list.hasValue()) {
      <!-- It is in the page before its bindings are, and in nobody's way by then either. -->
      <ion-popover
        class="recentPop glimpse"
        [class.glimpse]="!isTaken()"
        [focusTrap]="isTaken()"
        [keyboardClose]="isTaken()"
        [event]="anchor()"
        [isOpen]="showRecents()"
        [side]="side()"
        [arrow]="false"
        [keepContentsMounted]="true"
        (willPresent)="isToLeave = false"
        (willDismiss)="leave()"
      >
        <ng-template>
          <div (pointerdown)="isTaken.set(true)" (focusin)="isTaken.set(true)">
            <ng-container #place />
          </div>
        </ng-template>
      </ion-popover>
    }
  `,
  // Whatever is opened is not to lie under it.
  host: {
    '(document:ionWillOpen)': 'showRecents.set(false)',
    '(document:ionModalWillPresent)': 'makeWay($event)',
  },
  styles: `
    .recentPop {
      --background: var(--card);
      --min-width: 320px;
      --min-height: min(400px, 80vh);
    }

    .glimpse::part(content) {
      pointer-events: auto;
    }
  `,
})
export class RecentsComponent {
  private readonly pages = inject(FRAME_SECTIONS).pages;
  private readonly overlays = inject(OverlayService);
  private readonly firstPage = inject(FirstPageService);
  private readonly user = injectUser();
  private readonly popover = viewChild(IonPopover, { read: ElementRef });
  private readonly place = viewChild('place', { read: ViewContainerRef });
  /** Whether there is room, and nothing in the way, for the list to show itself. */
  readonly canAppear = input(true);
  /** Its button, which comes with the first list. */
  readonly button = input<HTMLElement>();
  /** Where the popover stands, seen from the button. */
  readonly side = input<'bottom' | 'end'>('bottom');

  /** Once there is a list its button stays. */
  readonly rButVisible = signal(false);
  readonly showRecents = signal(false);
  protected readonly anchor = signal<AnchorEvent | undefined>(undefined);
  /** Whether the user opened the list or uses it; else it only shows itself. */
  protected readonly isTaken = signal(false);
  private readonly changes = new Subject<void>();
  /** Until the popover comes again; its own word of that may be late. */
  protected isToLeave = true;

  private readonly isOffered = computed(() => {
    const { user } = this.user();
    return !!user && !user.isStudentUser && this.firstPage.isThere();
  });
  /** Stays while the popover is closed, and so learns of changes. */
  protected readonly list = resource({
    params: () => (this.isOffered() ? this.pages.recentPlans : undefined),
    loader: async ({ params: load }) => {
      await this.firstPage.whole;
      const [list] = await Promise.all([load(), import('@ionic/angular/ion-popover')]);
      return list;
    },
  });

  constructor() {
    effect(() => {
      const place = this.place();
      const list = this.list.value();
      if (!place || !list) return;
      untracked(() =>
        place.createComponent(list, {
          bindings: [
            inputBinding('user', () => this.user().user),
            inputBinding('inPop', () => true),
            outputBinding('recentChanges', () => this.changes.next()),
          ],
        }),
      );
    });
    // The toolkit has moved it out of this page, and so would leave it behind, also after a sign-out.
    effect((onCleanup) => {
      const popover: HTMLIonPopoverElement | undefined = this.popover()?.nativeElement;
      if (popover) keepBeside(popover, () => untracked(this.anchor)?.target);
      onCleanup(() => popover?.remove());
    });
    effect(() => {
      if (!this.showRecents()) this.isToLeave = true;
    });
    // A list that only shows itself leaves with the menu around its button.
    effect(() => {
      if (!this.canAppear() && !untracked(this.isTaken)) this.showRecents.set(false);
    });
    this.changes
      .pipe(debounceTime(1000), takeUntilDestroyed())
      .subscribe(() => void this.recentsChanged());
  }

  toggleRecents({ currentTarget }: Event): void {
    // Who presses the button of a list that only shows itself wants to keep it.
    if (this.showRecents() && this.isTaken()) this.showRecents.set(false);
    else this.open(currentTarget as Element);
  }

  /** Until the user closes it. */
  open(anchor: Element): void {
    this.isTaken.set(true);
    this.showAt(anchor);
  }

  /** For a moment, unless the user takes it up. */
  async glimpse(anchor: Element): Promise<void> {
    this.isTaken.set(false);
    this.showAt(anchor);
    await pause(GLIMPSE);
    if (!this.isTaken()) this.showRecents.set(false);
  }

  private showAt(anchor: Element): void {
    this.anchor.set(anchorAt(anchor));
    this.showRecents.set(true);
  }

  private async recentsChanged(): Promise<void> {
    this.rButVisible.set(true);
    // Somebody is looking for a plan in it, which is not to vanish under their finger.
    if (this.showRecents() && this.isTaken() && this.canAppear()) return;
    if (this.showRecents() || !this.canAppear()) {
      this.showRecents.set(false);
      return;
    }
    await pause(100);
    await released();
    const isAtWork = hasOwnWayBack() || !!document.querySelector('ion-menu.show-menu');
    if (isAtWork || (await this.overlays.isBusy())) return;
    const button = this.button();
    // Somebody may have been as quick as that.
    if (this.showRecents() || !this.canAppear() || !button?.checkVisibility()) return;
    await this.glimpse(button);
  }

  protected makeWay({ target }: Event): void {
    if (!(target as Element).matches('.glimpse')) this.showRecents.set(false);
  }

  protected leave(): void {
    // Who has pressed the button while the list was leaving gets it again.
    if (!this.isToLeave) this.showRecents.set(false);
  }
}
