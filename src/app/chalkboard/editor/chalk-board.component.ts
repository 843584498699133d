import {
  afterNextRender,
  Component,
  computed,
  DestroyRef,
  type ElementRef,
  inject,
  input,
  linkedSignal,
  signal,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { UserAccountService } from '../../account/user-account.service';
import { CustomPracticeBean } from '../../core/records/custom-practice';
import { sleep } from '../../core/timing';
import { ToastService } from '../../core/toast.service';
import { IconComponent } from '../../ui/icon/icon.component';
import { leaveOnBack } from '../../ui/modal/close-dialog';
import { injectClose } from '../../ui/modal/own-overlay';
import { isPitch } from '../board/chalk-picture';
import type { DrawingDocument } from '../board/drawing-document';
import { SaveDrawingService } from '../keeping/save-drawing.service';
import { templateOf } from '../keeping/saved-form';
import { ChalkCanvasService } from './chalk-canvas.service';
import { CropAreaMenuBarComponent } from './crop-area-menu-bar.component';
import { DefaultMenuBarComponent } from './default-menu-bar.component';
import { DraftKeeperService } from './draft-keeper.service';
import { DrawingQuestionsService } from './drawing-questions.service';
import { isDrawn } from './export-area';
import { HistoryService } from './history.service';
import { followLostPixels } from './lost-pixels';
import { nameOfObject } from './object-name';
import type { ChalkBoardUserParams, Drawn, SentDrawing } from './open-drawing';
import { followPinches } from './pinch';
import { type FileMenuAnswer, FileMenuComponent } from './popovers/file-menu.component';
import { ChalkPopoversService } from './popovers/popovers.service';
import { drawInMiddle, pressSheetKey } from './sheet-keys';
import { SheetService } from './sheet.service';

const HANDLE = { mouse: 18, touch: 40 };
/**
 * Phones go back when a finger swipes inwards from the edge, even if the user is drawing. Going
 * back is ignored this soon after a stroke was interrupted (ms).
 */
const EDGE_SWIPE_MS = 1000;

/**
 * The drawing editor. It closes with the drawing's record, or with nothing if nothing was changed.
 */
@Component({
  selector: 'lib-chalk-board',
  imports: [CropAreaMenuBarComponent, DefaultMenuBarComponent, IconComponent, IonSpinner],
  providers: [DraftKeeperService, HistoryService, SheetService],
  host: {
    class: 'ion-page',
    '(window:beforeunload)': 'holdTab($event)',
    '(window:resize)': 'sheet.isOutgrown && showWhole()',
  },
  templateUrl: './chalk-board.component.html',
  styleUrls: ['./board-window.scss', './chalk-board.component.scss'],
})
export class ChalkBoardComponent {
  private readonly account = inject(UserAccountService);
  private readonly closeWith = injectClose<CustomPracticeBean | undefined>();
  protected readonly controller = inject(ChalkCanvasService);
  private readonly questions = inject(DrawingQuestionsService);
  private readonly popovers = inject(ChalkPopoversService);
  private readonly toasts = inject(ToastService);
  private readonly drafts = inject(DraftKeeperService);
  protected readonly history = inject(HistoryService);
  private readonly saving = inject(SaveDrawingService);
  protected readonly sheet = inject(SheetService);

  readonly cpCanvasJson = input<DrawingDocument>({});
  readonly customPracticeId = input(-1);
  readonly customPractice = input<CustomPracticeBean>();
  readonly sportCodeId = input(0);
  readonly sportName = input('');
  readonly userParams = input<ChalkBoardUserParams>();

  protected readonly document = linkedSignal(() => this.cpCanvasJson());
  /** The record as last saved, or as given by the caller. */
  private readonly savedRecord = linkedSignal(() => this.customPractice());
  /** The record with the current title; discarding the changes restores the old title. */
  protected readonly record = linkedSignal(() => this.savedRecord());
  private readonly isRenamed = signal(false);
  private readonly sent = signal<SentDrawing | undefined>(undefined);
  private readonly stored = signal<Drawn | undefined>(undefined);
  protected readonly title = computed(() => this.record()?.title || 'Untitled');
  protected readonly topLeftMenuOpen = signal(false);
  protected readonly footerMenu = signal<'default' | 'cropArea'>('default');
  protected readonly isLoading = signal(true);
  /** Text for screen readers, which can't read the canvas. */
  protected readonly announcement = signal('');
  private wasSaved = false;
  private isClosing = false;
  /** When the phone or a second finger last interrupted a drag or a stroke. */
  private interruptedAt = -Infinity;

  private readonly area = viewChild.required<ElementRef<HTMLElement>>('area');
  private readonly paper = viewChild.required<ElementRef<HTMLElement>>('paper');
  private readonly element = viewChild.required<ElementRef<HTMLCanvasElement>>('canvas');

  constructor() {
    const destroyRef = inject(DestroyRef);
    afterNextRender(() => {
      void this.layOut();
      const area = this.area().nativeElement;
      const stop = followPinches(area, {
        begin: () => this.cancelPress(),
        scroll: (dx, dy) => area.scrollBy({ left: dx, top: dy, behavior: 'instant' }),
        zoom: (growth, about) => this.sheet.zoomBy(growth, about),
      });
      destroyRef.onDestroy(stop);
      destroyRef.onDestroy(followLostPixels(() => this.sheet.canvas?.repaint()));
      leaveOnBack(area, () => {
        if (performance.now() - this.interruptedAt > EDGE_SWIPE_MS) void this.close();
      });
    });
    this.controller.selectedObjectSubject.pipe(takeUntilDestroyed()).subscribe((object) => {
      const { canvas } = this.sheet;
      this.announcement.set(object && canvas ? nameOfObject(object, canvas, this.sportName()) : '');
    });
    destroyRef.onDestroy(() => this.leave());
  }

  private cancelPress(): void {
    if (this.sheet.canvas?.isBusy) this.interruptedAt = performance.now();
    this.history.cancelPress();
  }

  private async layOut(): Promise<void> {
    const hasDraft = await this.restoreDraft();
    const document = this.document();
    if (!hasDraft || this.record()?.modified === this.customPractice()?.modified) {
      // A copy, because objects on the sheet share parts with the document.
      this.stored.set(structuredClone(this.cpCanvasJson()));
    }
    const plan = { document, sportCodeId: this.sportCodeId(), sportName: this.sportName() };
    try {
      await this.sheet.layOut(this.element().nativeElement, this.area().nativeElement, plan);
      if (this.sheet.canvas.disposed) return;
      if (hasDraft) this.sheet.madeChanges.set(true);
      this.history.follow(this.sheet.canvas);
      this.drafts.follow(this.sheet.canvas, () =>
        this.sheet.madeChanges()
          ? {
              record: this.record(),
              isRenamed: this.isRenamed(),
              sent: this.sent(),
              template: templateOf(this.sheet.canvas, document),
            }
          : undefined,
      );
    } finally {
      await this.waitForSize();
      this.showWhole();
      this.isLoading.set(false);
    }
  }

  /** Offers to continue with the draft of the last time. Resolves to whether the user accepted. */
  private async restoreDraft(): Promise<boolean> {
    const draft = await this.drafts.restore(
      this.customPracticeId(),
      this.sportCodeId(),
      this.userParams(),
      ({ record }) => this.questions.askToCarryOn(record?.title),
    );
    if (!draft) return false;
    this.document.set(JSON.parse(draft.text));
    this.record.set(Object.assign(new CustomPracticeBean(), draft.record));
    this.isRenamed.set(!!draft.isRenamed);
    this.sent.set(draft.sent);
    return true;
  }

  /** Resolves when the window has a size, which it gets only when it begins to open. */
  private async waitForSize(): Promise<void> {
    const area = this.area().nativeElement;
    while (!area.clientHeight && area.isConnected) await sleep(20);
  }

  protected resetZoom(): void {
    this.sheet.zoomFix();
    this.showMiddle();
  }

  protected showWhole(): void {
    this.sheet.fit();
    this.showMiddle();
  }

  private showMiddle(): void {
    const area = this.area().nativeElement;
    const [view, sheet] = [area, area.children[0]].map((each) => each.getBoundingClientRect());
    area.scrollBy(
      sheet.left + sheet.width / 2 - view.left - area.clientWidth / 2,
      sheet.top + sheet.height / 2 - view.top - area.clientHeight / 2,
    );
  }

  private leave(): void {
    this.drafts.stop();
    this.history.stop();
    this.controller.leaveCanvas();
    void this.sheet.canvas?.dispose();
  }

  protected pressKey(event: KeyboardEvent): void {
    const { canvas } = this.sheet;
    if (pressSheetKey(event, canvas, this.controller, (text) => this.announcement.set(text)))
      event.preventDefault();
  }

  /** Handles a click without a position, which phones' screen readers send: draws in the middle. */
  protected press(event: MouseEvent): void {
    if (event.clientX || event.clientY) return;
    drawInMiddle(event, this.sheet.canvas, this.controller, (text) => this.announcement.set(text));
  }

  protected holdTab(event: Event): void {
    const isOwnerHere =
      this.account.currentUser().user?.userAccountId === this.userParams()?.userAccountId;
    // Don't ask before closing the tab if the user was signed out: they can't save now, and the
    // draft is kept for their next sign-in.
    if (this.sheet.madeChanges() && isOwnerHere) event.preventDefault();
  }

  protected async openFileMenu(event: Event): Promise<void> {
    const { canvas, template } = this.sheet;
    const isLoading = this.isLoading();
    this.topLeftMenuOpen.set(true);
    const answer = await this.popovers.ask<FileMenuAnswer>(FileMenuComponent, event, {
      canChangeColour: !isLoading && !template?.backgroundId,
      canClear: !isLoading && canvas.getObjects().some(isDrawn),
      bgColor: String(canvas?.backgroundColor),
      isLoading,
    });
    this.topLeftMenuOpen.set(false);
    if (answer === 'close') await this.close();
    else if (answer === 'printArea') this.toggleCrop();
    else if (answer === 'clearSheet') await this.clearSheet();
    else if (answer?.setColor) this.sheet.changeColour(answer.setColor);
  }

  private async clearSheet(): Promise<void> {
    const { canvas } = this.sheet;
    const drawn = canvas.getObjects().filter((object) => !isPitch(object));
    if (!drawn.length || !(await this.questions.askToClear())) return;
    this.history.endStep();
    canvas.discardActiveObject();
    canvas.remove(...drawn);
    this.controller.forgetSelection();
    this.sheet.madeChanges.set(true);
  }

  /** Closes the editor; asks first if there are unsaved changes. */
  protected async close(): Promise<void> {
    if (this.isClosing) return;
    this.isClosing = true;
    try {
      await this.closeOrAsk();
    } finally {
      this.isClosing = false;
    }
  }

  private async closeOrAsk(): Promise<void> {
    if (this.sheet.madeChanges()) {
      const answer = await this.questions.askToSave();
      if (answer === 'discard') await this.dismiss(this.savedRecord());
      else if (answer === 'save') await this.saveWithTitle();
    } else if (this.wasSaved) {
      if (this.record()?.title) await this.dismiss(this.record());
      else await this.saveWithTitle();
    } else {
      await this.dismiss(undefined);
    }
  }

  private async saveWithTitle(): Promise<void> {
    if (this.record()?.title) await this.save(true);
    else await this.editTitle(true, true);
  }

  private async dismiss(record: CustomPracticeBean | undefined): Promise<void> {
    this.drafts.stop();
    // A draft that is still loading has not been shown, so the user has not decided about it.
    if (!this.isLoading()) await this.drafts.drop();
    await this.closeWith(record);
  }

  protected async editTitle(save = false, exit = false): Promise<void> {
    const title = await this.questions.askTitle(this.record()?.title);
    if (!title) return;
    this.record.set(Object.assign(new CustomPracticeBean(), this.record(), { title }));
    this.isRenamed.set(true);
    this.sheet.madeChanges.set(true);
    if (save) await this.save(exit);
  }

  async save(exit: boolean): Promise<void> {
    const exportArea = this.sheet.exportArea();
    if (!exportArea) return;
    this.footerMenu.set('default');
    const saved = await this.saving.save({
      canvas: this.sheet.canvas,
      exportArea,
      document: this.document(),
      record: this.record(),
      isRenamed: this.isRenamed(),
      sportCodeId: this.sportCodeId(),
      userParams: this.userParams(),
      stored: this.stored,
      sent: this.sent,
      keep: () => this.drafts.keep(),
      useStoredRecord: (stored) => this.useStoredRecord(stored),
    });
    if (!saved) return;
    this.savedRecord.set(saved);
    this.isRenamed.set(false);
    this.wasSaved = true;
    this.sheet.madeChanges.set(false);
    await this.drafts.drop();
    if (exit) await this.dismiss(saved);
  }

  private useStoredRecord(stored: CustomPracticeBean): CustomPracticeBean {
    const { title = '' } = this.record() ?? {};
    // That save may have included a new title, which another device may have changed since.
    this.isRenamed.set(title !== this.sent()?.title);
    const record = Object.assign(new CustomPracticeBean(), stored, this.isRenamed() && { title });
    this.stored.set(this.sent());
    this.sent.set(undefined);
    this.savedRecord.set(stored);
    this.record.set(record);
    return record;
  }

  protected toggleCrop(quiet = false): void {
    const area = this.sheet.exportArea();
    if (!area) return;
    if (this.footerMenu() === 'cropArea') {
      this.hideCrop();
      return;
    }
    // While panning, fingers on a phone scroll the sheet and can't reach the export area.
    if (this.controller.canPan()) this.controller.changeMouse();
    const isShown = area.show(HANDLE[this.sheet.isTouchDevice ? 'touch' : 'mouse']);
    if (!isShown && !quiet) void this.toasts.presentToast('Display/Edit Export Area: Off');
    this.footerMenu.set('cropArea');
  }

  /** Hides the export area and moves the focus to the sheet, because the closed bar had it. */
  private hideCrop(): void {
    this.paper().nativeElement.focus({ preventScroll: true });
    this.sheet.exportArea()?.hide();
    this.controller.showSelectedObject(undefined);
    this.footerMenu.set('default');
  }

  protected changeCropZone(aspectRatio: number): void {
    this.sheet.madeChanges.set(true);
    this.sheet.exportArea()?.changeZone(aspectRatio);
    this.footerMenu.set('default');
    this.toggleCrop(true);
  }
}
