/*
 * Hosts the plan editor and provides the document, drag and action services that its parts share.
 * On init it hands the given plan to `PlanDocument`, whose laid-out page then feeds the template
 * through computed signals. After rendering, an effect draws further rows in steps until the page
 * is complete, and then reports it as settled. Window and pointer events update the scale, the
 * pointed row and the prompt for unsaved changes.
 */
import {
  afterRenderEffect,
  Component,
  computed,
  inject,
  input,
  type OnInit,
  signal,
} from '@angular/core';
import { holdKeptWork } from '../../core/device/page-load';
import { isOfPreseason } from '../../plan/preseason';
import { SessionEntityBean } from '../../plan/session-plan';
import { SharedCommentsComponent } from '../../plans/shared-comments.component';
import { IconComponent } from '../../ui/icon/icon.component';
import { closeOnBack } from '../../ui/open-parts';
import { ZoomAreaComponent } from '../../ui/zoom-area.component';
import { GeneralSessionService } from '../general-session.service';
import { OpenPlan } from '../open-plan';
import type { PlannerParent } from '../planner-parent';
import { AddRow } from './actions/add-row';
import { DeleteItem } from './actions/delete-item';
import { DuplicatePlan } from './actions/duplicate-plan';
import { EditMode } from './actions/edit-mode';
import { FileMenu } from './actions/file-menu';
import { InsertDiagram } from './actions/insert-diagram';
import { KeepPlan } from './actions/keep-plan';
import { LeavePlan } from './actions/leave-plan';
import { LongRow } from './actions/long-row';
import { MoveItems } from './actions/move-items';
import { NextItem } from './actions/next-item';
import { RefreshPlan } from './actions/refresh-plan';
import { SavePlan } from './actions/save-plan';
import { PlannerHeaderComponent } from './blocks/planner-header.component';
import { PlannerSectionComponent } from './blocks/planner-section.component';
import { PlannerEditInlineComponent } from './editing/planner-edit-inline.component';
import { PlannerEditingService } from './editing/planner-editing.service';
import { countRows, firstRows } from './first-rows';
import { DropListDirective } from './moving/drop-list.directive';
import { PlannerDragDropService } from './moving/planner-drag-drop.service';
import { PlannerDropZoneComponent } from './moving/planner-drop-zone.component';
import { PlanDocument } from './plan-document';
import { PreseasonSplashComponent } from './preseason-splash.component';
import { recordKey } from './record-key';
import { startingScale } from './starting-scale';

/** Time until the height of new rows is final (ms). */
const SETTLE_DELAY_MS = 100;

/** Shows a plan as one page of A4 width, where users with edit rights can change it. */
@Component({
  selector: 'lib-planner',
  imports: [
    DropListDirective,
    IconComponent,
    PlannerDropZoneComponent,
    PlannerEditInlineComponent,
    PlannerHeaderComponent,
    PlannerSectionComponent,
    PreseasonSplashComponent,
    SharedCommentsComponent,
    ZoomAreaComponent,
  ],
  providers: [
    PlanDocument,
    PlannerDragDropService,
    AddRow,
    DeleteItem,
    DuplicatePlan,
    EditMode,
    FileMenu,
    InsertDiagram,
    KeepPlan,
    LeavePlan,
    LongRow,
    MoveItems,
    NextItem,
    RefreshPlan,
    SavePlan,
  ],
  host: {
    '[class.published]': 'isPublished()',
    '[class.dragging]': 'drags.dragging()',
    '[class.preseasonCss]': 'isPreseason()',
    '[inert]': 'saving.isSaving()',
    '(window:resize)': 'measure()',
    '(window:beforeunload)': 'holdWindow($event)',
    '(pointerover)': 'point($event)',
    '(pointerleave)': 'editing.pointed.set(null)',
  },
  templateUrl: './planner.component.html',
  styleUrls: ['../plan-window.scss', './planner.component.scss'],
})
export class PlannerComponent implements OnInit {
  readonly sessionEntityBean = input<SessionEntityBean>();
  readonly templateName = input('');
  readonly openPlan = input<OpenPlan>();
  readonly parent = input<PlannerParent>();
  readonly adminUser = input(false);

  protected readonly planDocument = inject(PlanDocument);
  protected readonly editing = inject(PlannerEditingService);
  protected readonly saving = inject(SavePlan);
  protected readonly leaving = inject(LeavePlan);
  protected readonly menu = inject(FileMenu);
  protected readonly rows = inject(AddRow);
  protected readonly drags = inject(PlannerDragDropService);
  private readonly mode = inject(EditMode);
  private readonly views = inject(GeneralSessionService);

  protected readonly key = recordKey;
  protected readonly isPublished = computed(() => !!this.sessionEntityBean()?.publishedPage);
  protected readonly isPreseason = computed(() => isOfPreseason(this.sessionEntityBean()));
  /**
   * Grows with `drawnRows`, so a long plan appears from the top in steps instead of all at once.
   */
  protected readonly sections = computed(() =>
    firstRows(this.planDocument.page()?.sections ?? [], this.planDocument.drawnRows()),
  );
  private readonly windowWidth = signal(innerWidth);
  /**
   * Follows both the page and the window. For example, a window 1440 px wide and a page 1000 px
   * wide give 1296 / 1200 = 1.08, while windows up to 768 px give 1.
   */
  protected readonly initialScale = computed(() =>
    startingScale(this.planDocument.page()?.innerPage.width ?? 0, this.windowWidth()),
  );
  /** The text being edited in the bar below the page. */
  protected readonly below = computed(() => {
    // Text that is edited in place on the page gives undefined here, as does having no text open.
    const target = this.editing.editing();
    return target?.isInPlace ? undefined : target;
  });

  /**
   * Whether all rows have their final height. From then on, the browser renders only visible rows.
   */
  protected readonly isSettled = signal(false);

  constructor() {
    // Injected only to create the service; nothing here calls it.
    inject(KeepPlan);
    // While a text is open, going back ends the text edit through `updateEditing`.
    const isTyping = () => !!this.editing.editing();
    closeOnBack(isTyping, () => this.editing.updateEditing());
    afterRenderEffect((onCleanup) => {
      // Reading both signals here makes the effect run again after each new layout and each batch
      // of rows. With 14 rows, the limit goes 6, 12, 18, and only then does the settling delay
      // start.
      const isComplete =
        this.planDocument.drawnRows() >= countRows(this.planDocument.page()?.sections ?? []);
      // Read this signal to run again when edit mode changes, because rows are higher then.
      this.planDocument.isEditing();
      // Reset on each run, because a new layout or more rows can change heights again. The effect
      // does not read this signal, so setting it cannot restart the effect.
      this.isSettled.set(false);
      // The timeout without a delay lets the browser show the current rows and handle input before
      // the next batch.
      const next = isComplete
        ? setTimeout(() => this.isSettled.set(true), SETTLE_DELAY_MS)
        : setTimeout(() => this.planDocument.drawMore());
      // Cancels the pending step when the effect runs again or the component is destroyed, so an
      // outdated timer can't settle a page that has just changed.
      onCleanup(() => clearTimeout(next));
    });
  }

  ngOnInit(): void {
    const given = this.sessionEntityBean();
    // Without a plan, the document keeps the empty one that it starts with.
    if (!given) return;
    this.leaving.closeOnBack();
    const { planDocument } = this;
    // An `OpenPlan` that is passed in is reused with its state; otherwise a fresh one wraps the
    // plan.
    const openPlan = this.openPlan() ?? new OpenPlan(given);
    // A plan with id -1 and no sections is rebuilt on a new record. Its own values are copied
    // last, so they win over the defaults for `madeDate` and `modified`.
    if (given.sessionEntityId === -1 && !given.sections) {
      const blank = Object.assign(new SessionEntityBean(), { madeDate: null, modified: true });
      openPlan.plan = Object.assign(blank, given);
    }
    // Read before the flag is cleared below, since this is the same signal that
    // `planDocument.isEditing` follows.
    const startsEditing = openPlan.isEditing();
    // Edit mode starts below, because the user may have to save or discard a minimised plan first.
    openPlan.isEditing.set(false);
    planDocument.parent = this.parent();
    planDocument.open(openPlan);
    // Comes after `open`, because until then the document still holds its initial empty plan.
    void this.rows.fillFirstSection();
    if (given.openToPublic) this.views.recordSessionView(given.sessionEntityId, 'session');
    if (startsEditing) void this.mode.startEdit();
  }

  protected measure(): void {
    this.windowWidth.set(innerWidth);
  }

  protected point({ target, pointerType }: PointerEvent): void {
    const row = (target as Element).closest('lib-planner-practice-row');
    // Other pointers, such as touch, clear the pointed row, because they don't hover.
    this.editing.pointed.set(pointerType === 'mouse' ? row : null);
  }

  /** The browser asks before it closes a window with unsaved changes. */
  protected holdWindow(event: BeforeUnloadEvent): void {
    if (this.planDocument.hasChanges()) holdKeptWork(event);
  }
}
