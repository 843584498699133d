import { Component, computed, inject, Injector, input, output } from '@angular/core';
import { injectUser } from '../../account/signed-in';
import { clipboardIdIn } from '../../clipboard/clipboard-entries';
import { joinUrl } from '../../core/http/addresses';
import { SETTINGS } from '../../core/settings';
import { PictureComponent } from '../../ui/cards/picture.component';
import { SessionThumbComponent } from '../../ui/cards/session-thumb.component';
import { SketchThumbComponent } from '../../ui/cards/sketch-thumb.component';
import { IconComponent } from '../../ui/icon/icon.component';
import {
  type FolderPlan,
  isFolder,
  isPlan,
  kindOf,
  type SessionFolder,
  titleOf,
} from '../session-folder';
import type { GridCell } from './folder-grid';

/** The card of a folder, plan or other item, with its menu button. */
@Component({
  selector: 'app-folder-card',
  imports: [IconComponent, PictureComponent, SessionThumbComponent, SketchThumbComponent],
  host: {
    '(pointerdown)': 'pressed = cell()',
    '[class.active-folder-card]': 'isActive()',
    '[class.webinars]': "parent()?.bespokeClass === 'webinars'",
  },
  templateUrl: './folder-card.component.html',
  styleUrl: './folder-card.component.scss',
})
export class FolderCardComponent {
  readonly cell = input.required<GridCell>();
  /** The open folder, which contains this item. */
  readonly parent = input<SessionFolder>();
  /** Whether the viewer is showing this item. */
  readonly isActive = input(false);
  readonly hasMenu = input(false);
  readonly opened = output<GridCell>();
  readonly more = output<[Event, GridCell['item']]>();

  /** The item at the time of the pointer press. The list may change before the click arrives. */
  protected pressed: GridCell | undefined;

  private readonly injector = inject(Injector);
  private readonly mainServer = inject(SETTINGS).mainServer;
  private readonly item = computed(() => this.cell().item);
  protected readonly folder = computed(() => {
    const item = this.item();
    return isFolder(item) ? item : undefined;
  });
  protected readonly plan = computed(() => {
    const item = this.item();
    return isPlan(item) ? item : undefined;
  });
  protected readonly media = computed(() => {
    const item = this.item();
    return isFolder(item) || isPlan(item) ? undefined : item;
  });
  /** The kind of item, for screen readers. */
  protected readonly kind = computed(() => kindOf(this.item()));
  protected readonly label = computed(() => titleOf(this.item()) ?? '');
  protected readonly picture = computed(() => {
    const icon = this.folder()?.icon;
    return icon && joinUrl(this.mainServer, icon);
  });
  private readonly user = injectUser();
  /** It has no picture, because it changes with every tap. */
  private readonly isClipboard = computed(
    () => this.plan()?.sessionEntityId === clipboardIdIn(this.user()),
  );
  /** Whether the plan was made in the planner, not uploaded. */
  protected readonly isOwnWork = computed(() => {
    const { canEdit, fileType, resourceLocation } = this.plan() ?? {};
    return !!canEdit && !fileType && !resourceLocation && !this.isClipboard();
  });
  /** Cards show only the top of an upright page. */
  protected readonly isLandscape = computed(
    () => this.isClipboard() || /landscape/i.test(this.plan()?.template ?? ''),
  );
  protected readonly isShared = computed(() => !!this.folder()?.sharedUsers?.length);

  /**
   * Returns the item that the user pressed. A click by keyboard has no pointer press, and its
   * `detail` is 0.
   */
  protected meant({ detail }: MouseEvent): GridCell {
    return (detail && this.pressed) || this.cell();
  }

  protected async showPicture({ sessionEntityId }: FolderPlan): Promise<void> {
    const { SavedPlanService } = await import('../../planner/saved-plan.service');
    await this.injector.get(SavedPlanService).refreshLists(sessionEntityId);
  }
}
