/*
 * Opens the overlays of a folder's page and hands their results back to the caller. Each method
 * pairs a component with its inputs and passes them to OverlayService. The two menus go through a
 * shared helper that also accepts a result after closing, while the filter dialog and the entry
 * form settle as soon as the overlay does.
 */
import { inject, Service } from '@angular/core';
import { OverlayService } from '../../ui/modal/overlay.service';
import { WIDE } from '../../ui/screen-width';
import { FilterModalComponent } from '../filter-modal/filter-modal.component';
import type { FolderFilter } from '../folder-filter';
import {
  OptionsModalComponent,
  type OptionsResult,
} from '../options-modal/options-modal.component';
import { OrvelCompComponent } from '../orvel-comp/orvel-comp.component';
import {
  type FolderContents,
  type FolderItem,
  type SessionFolder,
  titleOf,
} from '../session-folder';
import {
  type FolderChange,
  SettingsPopoverComponent,
} from '../settings-popover/settings-popover.component';

interface OptionsInputs {
  file: SessionFolder | FolderItem;
  myFolders: SessionFolder[];
  /**
   * FolderActions passes the ordered list from before search and filter, so it can hold items that
   * the page isn't showing.
   */
  mySessionsAndDrills: FolderItem[];
  hasBase: boolean;
  parentFolder?: SessionFolder;
}

interface FilterInputs extends FolderFilter {
  /**
   * The folder's contents as one object, unlike the plain array of the same name in OptionsInputs.
   */
  myFolders: FolderContents;
  sessionsAndDrills: FolderItem[];
}

/** Opens the menus and dialogs of a folder's page. */
@Service()
export class FolderDialogs {
  private readonly overlays = inject(OverlayService);

  /** Opens beside the button on wide screens, otherwise at the bottom of the page. */
  async options(event: Event, inputs: OptionsInputs): Promise<OptionsResult | undefined> {
    const isPopover = innerWidth > WIDE;
    // An item with a missing or empty title gives "What to do with it".
    const htmlAttributes = { 'aria-label': `What to do with ${titleOf(inputs.file) || 'it'}` };
    const componentProps = { ...inputs, isPopover };
    const component = OptionsModalComponent;
    const menu = { component, componentProps, cssClass: 'options-popover', htmlAttributes };
    // Without an event the menu isn't tied to the button; the component learns the same choice
    // from `isPopover`.
    return this.openMenu<OptionsResult>(menu, isPopover ? event : undefined);
  }

  async settings(
    event: Event,
    folder: SessionFolder,
    folderContents: FolderContents,
  ): Promise<FolderChange | undefined> {
    const htmlAttributes = { 'aria-label': 'Folder settings' };
    const componentProps = { folder, folderContents };
    const component = SettingsPopoverComponent;
    const menu = { component, componentProps, cssClass: 'options-popover', htmlAttributes };
    return this.openMenu<FolderChange>(menu, event);
  }

  /**
   * Resolves to the menu's result. If the user closes the menu while it works, the result comes
   * `late`, or never if there is none.
   */
  private async openMenu<Result>(
    menu: Parameters<OverlayService['open']>[0],
    event?: Event,
  ): Promise<Result | undefined> {
    // The promise's callback runs at once, so `late` is already the real resolver when the next
    // lines put it into the menu's inputs. Building the inputs earlier would hand over this empty
    // function.
    let late = (_result: Result) => {};
    const lateResult = new Promise<Result>((resolve) => (late = resolve));
    const componentProps = { ...menu.componentProps, late };
    const { data } = await this.overlays.open<Result>({ ...menu, componentProps }, event);
    // When the menu closes without data, the caller keeps waiting here. If `late` is never called,
    // the code after its `await` never runs, so no cleanup may depend on it.
    return data ?? lateResult;
  }

  async filter(inputs: FilterInputs): Promise<FolderFilter | undefined> {
    const { data } = await this.overlays.open<FolderFilter>({
      component: FilterModalComponent,
      componentProps: inputs,
      cssClass: 'filter-modal',
    });
    // Undefined if the dialog closes without data; FolderActions then keeps the current filter.
    return data;
  }

  /** Opens the entry form for the camera competition. */
  async openOrvelForm(): Promise<void> {
    await this.overlays.open({ component: OrvelCompComponent, cssClass: 'orvel-modal' });
  }
}
