import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { UserAccountService } from '../../account/user-account.service';
import type { UserDetails } from '../../account/user-details';
import { IconComponent } from '../../ui/icon/icon.component';
import { injectClose } from '../../ui/modal/own-overlay';
import type { FolderFilter } from '../folder-filter';
import type { FolderContents, FolderItem } from '../session-folder';

type Kind = Exclude<keyof FolderFilter, 'excludeArray' | 'showMedia'>;

const KINDS: Record<Kind, string> = {
  showFiles: 'Files',
  showFolders: 'Folders',
  showReceived: 'Received Plans',
  showPublic: 'Public Media',
  showPrivate: 'Private Media',
};

/** The dialog with a folder's filters. They are applied only when the user presses "Apply". */
@Component({
  selector: 'app-filter-modal',
  imports: [IconComponent, TranslatePipe],
  templateUrl: './filter-modal.component.html',
  styleUrls: ['../folder-window.scss', './filter-modal.component.scss'],
})
export class FilterModalComponent implements FolderInputs {
  readonly user = input<UserDetails>();
  /** All contents of the folder. */
  readonly myFolders = input<FolderContents>({});
  readonly sessionsAndDrills = input<FolderItem[]>([]);
  readonly showMedia = input(true);
  readonly showFolders = input(true);
  readonly showFiles = input(true);
  readonly showReceived = input(true);
  readonly showPublic = input(true);
  readonly showPrivate = input(true);
  readonly excludeArray = input<number[]>([]);

  protected readonly closeModal = injectClose<FolderFilter>();
  private readonly account = inject(UserAccountService);

  protected readonly filter = linkedSignal<FolderFilter>(() => ({
    showMedia: this.showMedia(),
    showFolders: this.showFolders(),
    showFiles: this.showFiles(),
    showReceived: this.showReceived(),
    showPublic: this.showPublic(),
    showPrivate: this.showPrivate(),
    excludeArray: [...this.excludeArray()],
  }));

  private readonly present = computed((): Record<Kind, boolean> => {
    const { folders = [], media = [], sessions = [] } = this.myFolders();
    return {
      showFiles: sessions.some((plan) => !plan.receivedFrom),
      showFolders: folders.length > 0,
      showReceived: sessions.some((plan) => !!plan.receivedFrom),
      showPublic: media.length > 0,
      showPrivate: media.length > 0,
    };
  });
  /** The kinds in this folder, and all hidden kinds, so that the user can show them again. */
  protected readonly kinds = computed(() =>
    (Object.keys(KINDS) as Kind[])
      .filter((flag) => this.present()[flag] || !this[flag]())
      .map((flag) => ({ flag, text: KINDS[flag] })),
  );
  protected readonly sports = computed(() => {
    const codes = new Set(this.sessionsAndDrills().map(({ sportCodeId }) => Number(sportCodeId)));
    const { usi } = this.user() ?? this.account.currentUser();
    return (usi?.userSportInterests ?? []).filter(({ sportCodeId }) => codes.has(sportCodeId));
  });

  protected onChange(flag: Kind, isChecked: boolean): void {
    this.filter.update((filter) => ({ ...filter, [flag]: isChecked }));
  }

  protected sportChange(isChecked: boolean, sportCodeId: number): void {
    this.filter.update((filter) => {
      const others = filter.excludeArray.filter((code) => code !== sportCodeId);
      return { ...filter, excludeArray: isChecked ? others : [...others, sportCodeId] };
    });
  }

  protected applyModal(): void {
    void this.closeModal(this.filter());
  }
}

/** Each part of the filter is also an input of the dialog, with the same name. */
type FolderInputs = Record<keyof FolderFilter, () => unknown>;
