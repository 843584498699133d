import { inject, Service } from '@angular/core';
import { OverlayService } from '../../ui/modal/overlay.service';
import { WIDE } from '../../ui/screen-width';
import type { FolderFilter } from '../folder-filter';
import type { OptionsResult } from '../options-modal/options-modal.component';
import {
  type FolderContents,
  type FolderItem,
  type SessionFolder,
  titleOf,
} from '../session-folder';
import type { FolderChange } from '../settings-popover/settings-popover.component';

interface OptionsInputs {
  file: SessionFolder | FolderItem;
  myFolders: SessionFolder[];
  mySessionsAndDrills: FolderItem[];
  hasBase: boolean;
  parentFolder?: SessionFolder;
}

interface FilterInputs extends FolderFilter {
  myFolders: FolderContents;
  sessionsAndDrills: FolderItem[];
}

/** Opens the menus and dialogs of a folder's page. Each one loads when it is first used. */
@Service()
export class FolderDialogs {
  private readonly overlays = inject(OverlayService);

  /** Opens beside the button on wide screens, otherwise at the bottom of the page. */
  async options(event: Event, inputs: OptionsInputs): Promise<OptionsResult | undefined> {
    const { OptionsModalComponent: component } =
      await import('../options-modal/options-modal.component');
    const isPopover = innerWidth > WIDE;
    const htmlAttributes = { 'aria-label': `What to do with ${titleOf(inputs.file) || 'it'}` };
    const componentProps = { ...inputs, isPopover };
    const menu = { component, componentProps, cssClass: 'options-popover', htmlAttributes };
    return this.openMenu<OptionsResult>(menu, isPopover ? event : undefined);
  }

  async settings(
    event: Event,
    folder: SessionFolder,
    folderContents: FolderContents,
  ): Promise<FolderChange | undefined> {
    const { SettingsPopoverComponent: component } =
      await import('../settings-popover/settings-popover.component');
    const htmlAttributes = { 'aria-label': 'Folder settings' };
    const componentProps = { folder, folderContents };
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
    let late = (_result: Result) => {};
    const lateResult = new Promise<Result>((resolve) => (late = resolve));
    const componentProps = { ...menu.componentProps, late };
    const { data } = await this.overlays.open<Result>({ ...menu, componentProps }, event);
    return data ?? lateResult;
  }

  async filter(inputs: FilterInputs): Promise<FolderFilter | undefined> {
    const { FilterModalComponent: component } =
      await import('../filter-modal/filter-modal.component');
    const cssClass = 'filter-modal';
    return (await this.overlays.open<FolderFilter>({ component, componentProps: inputs, cssClass }))
      .data;
  }

  /** Opens the entry form for the camera competition. */
  async openOrvelForm(): Promise<void> {
    const { OrvelCompComponent: component } = await import('../orvel-comp/orvel-comp.component');
    await this.overlays.open({ component, cssClass: 'orvel-modal' });
  }
}
