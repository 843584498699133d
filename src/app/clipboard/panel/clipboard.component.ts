import { Component, computed, ElementRef, inject, viewChild } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { RouterLink } from '@angular/router';
import type { ItemReorderEventDetail } from '@ionic/angular';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonItem } from '@ionic/angular/ion-item';
import { IonItemOption } from '@ionic/angular/ion-item-option';
import { IonItemOptions } from '@ionic/angular/ion-item-options';
import { IonItemSliding } from '@ionic/angular/ion-item-sliding';
import { IonReorder } from '@ionic/angular/ion-reorder';
import { IonReorderGroup } from '@ionic/angular/ion-reorder-group';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { filter, first, fromEvent, startWith, switchMap, timer } from 'rxjs';
import { UserActionService } from '../../account/user-action.service';
import { AlertService } from '../../core/alert.service';
import { AnalyticsService } from '../../core/analytics.service';
import { isNativeApp } from '../../core/device/platform';
import { LoadingOverlayService } from '../../core/loading-overlay.service';
import { SETTINGS } from '../../core/settings';
import { ToastService } from '../../core/toast.service';
import { RightBarService } from '../../frame/right-bar.service';
import { diagramTitle } from '../../plan/diagram-picture';
import { withoutDeleted } from '../../plan/plan-edits';
import type { SessionPracticeBean } from '../../plan/session-plan';
import { clipboardChoices, type PlanAction } from '../../planner/options/plan-choices';
import { PlanOptionsService } from '../../planner/options/plan-options.service';
import { PlannerUtilService } from '../../planner/planner-util.service';
import { RecentPlansService } from '../../planner/recent-plans.service';
import { PlanPrintingService } from '../../printing/plan-printing.service';
import { announce } from '../../ui/announce';
import { DrillThumbComponent } from '../../ui/cards/drill-thumb.component';
import { SketchThumbComponent } from '../../ui/cards/sketch-thumb.component';
import { ScrollByKeysDirective } from '../../ui/directives/scroll-by-keys.directive';
import { IconComponent } from '../../ui/icon/icon.component';
import type { AnchorEvent } from '../../ui/modal/anchor';
import { OverlayService } from '../../ui/modal/overlay.service';
import { MoveHandleDirective } from '../../ui/moving/move-handle.directive';
import type { Mover } from '../../ui/moving/move-menu.component';
import { PageMessageComponent } from '../../ui/page-message.component';
import { injectMedia, WIDE } from '../../ui/screen-width';
import { ClipboardService } from '../clipboard.service';
import { EnlargeClipboardModalComponent } from './enlarge-clipboard-modal.component';

/** Recorded when a user first opens the clipboard's options. */
const USED_OPTIONS = 'usedClipboardOptionsButton';
/** Delay before the options open by themselves; ms. */
const HINT_DELAY_MS = 3000;

const keyOf = ({ row, sessionPracticeId }: SessionPracticeBean) => row ?? sessionPracticeId;

/** The clipboard in the menu on the right, with the picked drills in their order. */
@Component({
  selector: 'app-clipboard',
  imports: [
    DrillThumbComponent,
    IconComponent,
    IonContent,
    IonFooter,
    IonHeader,
    IonItem,
    IonItemOption,
    IonItemOptions,
    IonItemSliding,
    IonReorder,
    IonReorderGroup,
    IonSpinner,
    MoveHandleDirective,
    PageMessageComponent,
    RouterLink,
    ScrollByKeysDirective,
    SketchThumbComponent,
    TranslatePipe,
  ],
  templateUrl: './clipboard.component.html',
  styleUrl: './clipboard.component.scss',
})
export class ClipboardComponent {
  private readonly service = inject(ClipboardService);
  private readonly actions = inject(UserActionService);
  private readonly analytics = inject(AnalyticsService);
  private readonly menu = inject(PlanOptionsService);
  private readonly planner = inject(PlannerUtilService);
  private readonly printing = inject(PlanPrintingService);
  private readonly toasts = inject(ToastService);
  private readonly recents = inject(RecentPlansService);
  private readonly rightBar = inject(RightBarService);
  private readonly overlays = inject(OverlayService);
  private readonly alerts = inject(AlertService);
  private readonly waiting = inject(LoadingOverlayService);
  private readonly texts = inject(TranslateService);

  protected readonly clipboard = toSignal(this.service.getClipboard());
  protected readonly saving = toSignal(this.service.getClipSaving());
  protected readonly isUnread = toSignal(this.service.isUnread());
  protected readonly entries = computed(() => withoutDeleted(this.clipboard()?.sessionPractices));
  /** A tip is shown if the clipboard has only a few entries, but not before it has loaded. */
  protected readonly showTip = computed(
    () => !!this.clipboard() && this.entries().length < (this.isMobile() ? 2 : 3),
  );
  protected readonly titleOf = diagramTitle;
  protected readonly isMobile = injectMedia(`(width < ${WIDE}px)`);
  private readonly publicSite = inject(SETTINGS).publicSite;
  protected readonly tutorial = computed(() => {
    const device = this.isMobile() ? 'Mobile' : 'Desktop';
    return `${this.publicSite}/kv2020/tutorials/DiscoverDrills3${device}.png`;
  });
  /** The entries when a drag began; a change from another device may arrive before it ends. */
  private dragged: SessionPracticeBean[] = [];
  private renaming: ReturnType<typeof setTimeout> | undefined;

  private readonly optionsButton = viewChild<ElementRef<HTMLButtonElement>>('optionsButton');

  constructor() {
    this.service.refresh();
    // Open the options as a hint when the panel has opened, until the user has opened them once.
    const host: HTMLElement = inject(ElementRef).nativeElement;
    fromEvent(document, 'ionDidOpen')
      .pipe(
        filter(({ target }) => (target as Element).contains(host)),
        startWith(undefined),
        switchMap(() => timer(HINT_DELAY_MS)),
        // Take only the first answer, because each action that is recorded later brings another one.
        switchMap(() =>
          this.actions.hasAction(USED_OPTIONS).pipe(first((entry) => entry !== undefined)),
        ),
        filter((entry) => entry === false),
        takeUntilDestroyed(),
      )
      .subscribe(() => void this.showOptions());
  }

  protected readAgain(): void {
    this.service.refresh();
  }

  protected closeClipboard(): void {
    this.rightBar.updateRightBar('closeClipboard');
  }

  protected deleteSP(entry: SessionPracticeBean): void {
    announce(`${this.titleOf(entry)} removed`);
    void this.service.deleteSP(entry);
  }

  protected async enlarge(index: number, row: IonItemSliding): Promise<void> {
    void this.overlays.open({
      component: EnlargeClipboardModalComponent,
      componentProps: { clipboard: this.clipboard(), initialSlide: index },
      cssClass: 'relatedModal',
      canDismiss: true,
      ...(isNativeApp() && {
        presentingElement: document.querySelector<HTMLElement>('#main-content') ?? undefined,
      }),
    });
    await row.close();
  }

  protected startReorder(): void {
    this.dragged = this.entries();
  }

  protected doReorder({ detail }: CustomEvent<ItemReorderEventDetail>): void {
    // A mere tap on a handle would save the order shown here over that of another device.
    if (detail.from === detail.to) return;
    void this.service.arrange(detail.complete([...this.dragged]));
  }

  protected readonly mover = (entry: SessionPracticeBean): Mover => ({
    step: (step) => {
      const list = [...this.entries()];
      const index = list.findIndex((one) => keyOf(one) === keyOf(entry));
      const target = index + step;
      if (index < 0 || !list[target]) return undefined;
      [list[index], list[target]] = [list[target], list[index]];
      void this.service.arrange(list);
      return `${target + 1} of ${list.length}`;
    },
  });

  protected emptyTitle(field: HTMLInputElement): void {
    field.value = '';
    field.focus();
    this.autoSaveTitle('');
  }

  /**
   * Stores every letter on the device, and saves the title on the server after a pause in typing.
   */
  protected autoSaveTitle(title: string): void {
    clearTimeout(this.renaming);
    this.service.rename(title);
    this.renaming = setTimeout(() => void this.service.doSaveClipboard(), 1000);
  }

  /**
   * Opens the options as a hint, unless a dialog is open, the user is typing, or the panel is
   * closed.
   */
  private async showOptions(): Promise<void> {
    const button = this.optionsButton()?.nativeElement;
    if ((await this.overlays.isBusy()) || !button || button.disabled) return;
    if (button.checkVisibility()) await this.options({ target: button, isUnasked: true });
  }

  protected async options(anchor: AnchorEvent): Promise<void> {
    this.analytics.logEvent('opened_clipboard_options');
    this.actions.recordUserAction(USED_OPTIONS);
    const action = await this.menu.choose(anchor, clipboardChoices(!this.isMobile()));
    if (action === 'clearClipboard') await this.clear();
    else if (action) await this.use(action);
  }

  /** Saves the clipboard before the action, which uses the server's version. */
  private async use(action: PlanAction): Promise<void> {
    const isSaved = await this.waiting.duringUnlessLeft(() => this.service.doSaveClipboard());
    if (isSaved === 'left') return;
    const record = this.clipboard();
    if (!isSaved || !record) {
      void this.toasts.presentToast(
        'Error Saving Clipboard. Your drills are kept on this device: please try again.',
      );
      return;
    }
    const { sessionEntityId } = record;
    if (action === 'printPreview') {
      const inputs = { sessionEntityId, canEdit: true };
      if (await this.printing.showPreview(inputs, record)) await this.use('editPlan');
    } else if (action === 'editPlan') {
      this.closeClipboard();
      await this.planner.editFromClipboard(sessionEntityId);
    } else {
      await this.menu.run(action, record);
    }
  }

  protected async clear(): Promise<void> {
    const question: string = this.texts.instant('clipboard.areYouSure');
    const header: string = this.texts.instant('clipboard.clearClipboard');
    if (!(await this.alerts.confirm(question, header, 'Yes', this.texts.instant('cancel')))) return;
    this.service.clear();
    setTimeout(() => this.recents.loadPlans(), 1000);
  }

  protected async toggleSlideItem(row: IonItemSliding): Promise<void> {
    if ((await row.getOpenAmount()) > 0) await row.close();
    else await row.open('end');
  }
}
