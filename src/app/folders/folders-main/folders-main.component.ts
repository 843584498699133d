import { Component, computed, DestroyRef, effect, inject, signal, untracked } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { IonNav } from '@ionic/angular/ion-nav';
import { Platform } from '@ionic/angular/platform';
import type { Subscription } from 'rxjs';
import { injectUser } from '../../account/signed-in';
import { ownerOf } from '../../account/user-record';
import { HeaderToolbarComponent } from '../../frame/header/header-toolbar.component';
import { IconComponent } from '../../ui/icon/icon.component';
import { injectPlace } from '../../ui/place';
import { injectMedia, WIDE } from '../../ui/screen-width';
import { FoldersHomeComponent } from '../folders-home/folders-home.component';
import { FoldersService } from '../folders.service';
import { detailStack } from '../../ui/detail-stack';
import { FoldersBlankComponent } from './folders-blank.component';
import { folderIdIn, type FolderPage, turnTo } from './page-stack';

/** The folders tab: the way down the tree, and beside or over it what was opened there. */
@Component({
  selector: 'app-folders-main',
  imports: [FoldersHomeComponent, HeaderToolbarComponent, IconComponent, IonContent, IonNav],
  templateUrl: './folders-main.component.html',
  styleUrl: './folders-main.component.scss',
})
export class FoldersMainComponent {
  private readonly folders = inject(FoldersService);
  private readonly router = inject(Router);
  private readonly platform = inject(Platform);

  private readonly place = injectPlace<{ folderId?: string; mediaId?: string }>(
    () => FoldersMainComponent,
  );
  private readonly user = injectUser();
  private readonly owner = computed(() => ownerOf(this.user()));
  private readonly folderId = computed(() =>
    folderIdIn(this.place().folderId, Number(this.user().user?.psfId)),
  );
  /** An item of the open folder, to be opened when the folder lists it. */
  protected readonly mediaId = computed(() => folderIdIn(this.place().mediaId));
  protected readonly pages = signal<FolderPage[]>([]);

  protected readonly isWide = injectMedia(`(width >= ${WIDE}px)`);
  protected readonly isBeside = injectMedia(`(width > ${WIDE}px)`);
  protected readonly rightOpen = toSignal(this.folders.getChildRoot(), { requireSync: true });
  /** False while another tab is in front. */
  protected readonly isHere = signal(true);
  protected readonly blank = FoldersBlankComponent;
  protected readonly rootParams = {};
  private backButton: Subscription | undefined;

  constructor() {
    let owner = this.owner();
    effect(() => {
      const folderId = this.folderId();
      const isOther = this.owner() !== owner;
      owner = this.owner();
      // Another user, or another pupil of the same account, begins anew.
      untracked(() => this.pages.update((pages) => turnTo(isOther ? [] : pages, folderId)));
    });
    inject(DestroyRef).onDestroy(() => this.ionViewWillLeave());
  }

  ionViewWillEnter(): void {
    this.isHere.set(true);
    this.backButton?.unsubscribe();
    this.backButton = this.platform.backButton.subscribeWithPriority(10, (next) => {
      if (!this.goBack()) next();
    });
  }

  ionViewWillLeave(): void {
    this.isHere.set(false);
    this.backButton?.unsubscribe();
  }

  protected addressOf({ folderId }: FolderPage): string {
    return folderId ? `/app/folders/${folderId}` : '/app/folders';
  }

  /** What is open beside the list goes first, then the folder itself. */
  private goBack(): boolean {
    const pages = this.pages();
    if (this.rightOpen()) void this.close();
    else if (pages.length > 1) void this.router.navigateByUrl(this.addressOf(pages.at(-2)!));
    else return false;
    return true;
  }

  /** Some slides have no way out of their own. */
  protected async close(): Promise<void> {
    await detailStack('rightFolderNav')?.popToRoot();
    this.folders.setChildRoot('Closed');
  }
}
