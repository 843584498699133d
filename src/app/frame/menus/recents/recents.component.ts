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
import { injectUser } from '../../../account/signed-in';
import { FirstPageService } from '../../../core/first-page.service';
import { keepBeside } from '../../../core/ionic/keep-beside';
import { loadWithRetry } from '../../../core/load-when-wanted';
import { sleep, released } from '../../../core/timing';
import { type AnchorEvent, anchorAt } from '../../../ui/modal/anchor';
import { OverlayService } from '../../../ui/modal/overlay.service';
import { closeOnBack } from '../../../ui/open-parts';
import { FRAME_SECTIONS, SectionServices } from '../../sections';

/** Time in ms for which the list opens after a change. */
const GLIMPSE_MS = 1500;

/**
 * Popover with the recent plans. When the plans change, it opens at its button for a moment, and
 * closes again unless the user touches it.
 */
@Component({
  selector: 'app-recents',
  imports: [IonPopover],
  template: `
    @defer (when list.hasValue()) {
      <!-- Has the class "glimpse" from the start, because it is in the page before its bindings
           apply, and would block it. -->
      <ion-popover
        class="recentPop glimpse"
        [class.glimpse]="!isUsed()"
        [focusTrap]="isUsed()"
        [keyboardClose]="isUsed()"
        [event]="anchor()"
        [isOpen]="showRecents()"
        [side]="side()"
        [arrow]="false"
        [keepContentsMounted]="true"
        (willPresent)="isClosing = false"
        (willDismiss)="leave()"
      >
        <ng-template>
          <div (pointerdown)="isUsed.set(true)" (focusin)="isUsed.set(true)">
            <ng-container #container />
          </div>
        </ng-template>
      </ion-popover>
    }
  `,
  // Closes when a menu or dialog opens, which it would cover.
  host: {
    '(document:ionWillOpen)': 'showRecents.set(false)',
    '(document:ionModalWillPresent)': 'closeFor($event)',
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
  private readonly services = inject(SectionServices);
  private readonly overlays = inject(OverlayService);
  private readonly firstPage = inject(FirstPageService);
  private readonly user = injectUser();
  private readonly popover = viewChild(IonPopover, { read: ElementRef });
  private readonly container = viewChild('container', { read: ViewContainerRef });
  /** Whether the list may open by itself: there is room, and nothing is in the way. */
  readonly canAppear = input(true);
  /** The button that opens the list; there is none before the first change. */
  readonly button = input<HTMLElement>();
  /** Side of the button on which the popover opens. */
  readonly side = input<'bottom' | 'end'>('bottom');

  /** Whether the button is shown. Once there is a list, it stays. */
  readonly rButVisible = signal(false);
  readonly showRecents = signal(false);
  protected readonly anchor = signal<AnchorEvent | undefined>(undefined);
  /** Whether the user has opened or touched the list. Otherwise it closes by itself. */
  protected readonly isUsed = signal(false);
  private readonly changes = new Subject<void>();
  /**
   * True from the request to close until the popover opens again. Its own event about closing may
   * come late.
   */
  protected isClosing = true;

  private readonly isOffered = computed(() => {
    const { user } = this.user();
    return !!user && !user.isStudentUser && this.firstPage.isLoaded();
  });
  /** Exists even while the popover is closed, to notice changes. */
  protected readonly list = resource({
    params: () => (this.isOffered() ? this.pages.recentPlans : undefined),
    loader: async ({ params: load }) => {
      await this.firstPage.whole;
      const parts = () => Promise.all([load(), import('@ionic/angular/ion-popover')]);
      const [list] = await loadWithRetry(parts);
      return list;
    },
  });

  constructor() {
    effect(() => {
      const container = this.container();
      const list = this.list.value();
      if (!container || !list) return;
      untracked(() =>
        container.createComponent(list, {
          bindings: [
            inputBinding('user', () => this.user().user),
            inputBinding('inPop', () => true),
            outputBinding<boolean>('recentChanges', (isNews) => {
              // Don't show a change again that the user has just seen.
              if (!isNews) this.rButVisible.set(true);
              else if (!this.isBeingRead()) this.changes.next();
            }),
          ],
        }),
      );
    });
    // Ionic has moved the popover out of this component, so it must be removed by hand, such
    // as after a sign-out.
    effect((onCleanup) => {
      const popover: HTMLIonPopoverElement | undefined = this.popover()?.nativeElement;
      if (popover) keepBeside(popover, () => untracked(this.anchor)?.target);
      onCleanup(() => popover?.remove());
    });
    effect(() => {
      if (!this.showRecents()) this.isClosing = true;
    });
    // The user may press Back before the popover has opened.
    const isOpening = () => this.showRecents() && this.isUsed() && this.isClosing;
    closeOnBack(isOpening, () => this.showRecents.set(false), { coversPage: true });
    // A list that opened by itself closes together with the menu around its button.
    effect(() => {
      if (!this.canAppear() && !untracked(this.isUsed)) this.showRecents.set(false);
    });
    this.changes
      .pipe(debounceTime(1000), takeUntilDestroyed())
      .subscribe(() => void this.recentsChanged());
  }

  toggleRecents({ currentTarget }: Event): void {
    // If the list has opened by itself, a press on its button keeps it open.
    if (!this.showRecents() || !this.isUsed()) this.open(currentTarget as Element);
    else if (!this.isClosing) this.showRecents.set(false);
  }

  /** Opens the list until the user closes it, and loads plans changed on another device. */
  open(anchor: Element): void {
    this.isUsed.set(true);
    this.showAt(anchor);
    void this.services.get('recentPlans').then((plans) => plans?.loadPlans());
  }

  /** Opens the list for a moment, unless the user touches it. */
  async glimpse(anchor: Element): Promise<void> {
    this.isUsed.set(false);
    this.showAt(anchor);
    await sleep(GLIMPSE_MS);
    if (!this.isUsed()) this.showRecents.set(false);
  }

  private showAt(anchor: Element): void {
    this.anchor.set(anchorAt(anchor));
    this.showRecents.set(true);
  }

  private isBeingRead(): boolean {
    return this.showRecents() && this.isUsed() && this.canAppear();
  }

  private async recentsChanged(): Promise<void> {
    this.rButVisible.set(true);
    // The user may be looking for a plan in the list, so it stays open.
    if (this.isBeingRead()) return;
    if (this.showRecents() || !this.canAppear()) {
      this.showRecents.set(false);
      return;
    }
    await sleep(100);
    await released();
    const isMenuOpen = !!document.querySelector('ion-menu.show-menu');
    if (isMenuOpen || (await this.overlays.isBusy())) return;
    const button = this.button();
    // The user may have opened the list in the meantime.
    if (this.showRecents() || !this.canAppear() || !button?.checkVisibility()) return;
    await this.glimpse(button);
  }

  protected closeFor({ target }: Event): void {
    if (!(target as Element).matches('.glimpse')) this.showRecents.set(false);
  }

  protected leave(): void {
    // If the user pressed the button while the list was closing, it opens again.
    if (!this.isClosing) this.showRecents.set(false);
  }
}
