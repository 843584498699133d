import {
  Component,
  computed,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  signal,
  untracked,
} from '@angular/core';
import { Router } from '@angular/router';
import { Platform } from '@ionic/angular/platform';
import type { Subscription } from 'rxjs';
import { injectUser } from '../../account/signed-in';
import { AppPlatformLocation } from '../../core/app-platform-location';
import { focusedField } from '../../core/focus/in-use';
import { titleIn } from '../../core/focus/last-used-element';
import { enter } from '../../core/focus/opened';
import { injectRouteParams, namedItem } from '../../ui/route-params';
import { SplitViewComponent } from '../../viewer/split-view/split-view.component';
import { FoldersHomeComponent } from '../folders-home/folders-home.component';
import { FoldersService } from '../folders.service';
import { folderIdIn, type FolderPage, turnTo } from './page-stack';

/**
 * The folders tab: a page for each folder on the way to the open one, and the viewer beside or over
 * it.
 */
@Component({
  selector: 'app-folders-main',
  imports: [FoldersHomeComponent, SplitViewComponent],
  templateUrl: './folders-main.component.html',
  styleUrl: './folders-main.component.scss',
})
export class FoldersMainComponent {
  protected readonly folders = inject(FoldersService);
  private readonly platformLocation = inject(AppPlatformLocation);
  private readonly router = inject(Router);
  private readonly platform = inject(Platform);
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  private hasEntered = false;

  private readonly params = injectRouteParams<{ folderId?: string; mediaId?: string }>(
    () => FoldersMainComponent,
  );
  private readonly user = injectUser();
  private readonly folderId = computed(() =>
    folderIdIn(this.params().folderId, Number(this.user().user?.psfId)),
  );
  protected readonly item = namedItem(this.params, ({ mediaId }) => mediaId);
  protected readonly pages = signal<FolderPage[]>([]);

  /** False while another tab is shown. */
  protected readonly isHere = signal(true);
  private backButton: Subscription | undefined;

  constructor() {
    effect(() => {
      const folderId = this.folderId();
      untracked(() => this.pages.update((pages) => turnTo(pages, folderId)));
    });
    inject(DestroyRef).onDestroy(() => this.ionViewWillLeave());
  }

  ionViewWillEnter(): void {
    // The first folder has taken the user's press, before the page could move the focus to it.
    if (!this.hasEntered && !focusedField()) enter(this.host, true, () => titleIn(this.host));
    this.hasEntered = true;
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

  /** Forgets a closed item, so that a reload doesn't open it again. */
  protected forgetItem(): void {
    const page = this.pages().at(-1);
    if (this.item() && this.isHere() && page) this.platformLocation.show(this.addressOf(page));
    this.item.set(undefined);
  }

  /** Opens the parent folder; returns false if there is none. */
  private goBack(): boolean {
    const above = this.pages().at(-2);
    if (above) void this.router.navigateByUrl(this.addressOf(above));
    return !!above;
  }
}
