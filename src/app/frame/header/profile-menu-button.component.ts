/*
 * Draws the user's picture as a button, with a dot for unread notifications if a user is given. A
 * press goes to the menu of the outer page when the app runs in an iframe, and otherwise, or if
 * that menu doesn't show, to the side menu "m1".
 */
import { Component, inject, Injector, input, signal } from '@angular/core';
import { MenuController } from '@ionic/angular/menu-controller';
import type { UserAccount } from '../../account/user-details';
import { AnalyticsService } from '../../core/analytics.service';
import { inIframe } from '../../core/device/platform';
import { ProfileThumbComponent } from '../../ui/cards/profile-thumb.component';
import { IconComponent } from '../../ui/icon/icon.component';
import { NewNotifications } from './new-notifications';

/** Button with the signed-in user's picture, which opens the side menu. */
@Component({
  selector: 'app-profile-menu-button',
  imports: [IconComponent, ProfileThumbComponent],
  template: `
    <button
      type="button"
      class="bare-button"
      aria-label="Open the menu"
      [class.pressed]="isOpening()"
      (click)="toggleMenu()"
    >
      <app-profile-thumb [user]="currentUser()" [imageSize]="80" />
      <span class="badge"><app-icon name="fas-bars" /></span>
      @if (currentUser() && hasUnread()) {
        <span class="spot"><span class="visually-hidden">New notifications</span></span>
      }
    </button>
  `,
  styleUrl: './profile-menu-button.component.scss',
})
export class ProfileMenuButtonComponent {
  private readonly injector = inject(Injector);
  private readonly menus = inject(MenuController);
  private readonly analytics = inject(AnalyticsService);
  readonly currentUser = input<UserAccount>();
  protected readonly hasUnread = inject(NewNotifications).hasUnread;

  /** Shows the press until the menu begins to move, which takes a moment. */
  protected readonly isOpening = signal(false);

  protected async toggleMenu(): Promise<void> {
    if (inIframe() && (await this.showOuterMenu())) return;
    this.isOpening.set(true);
    // Ionic doesn't open a disabled menu, so it has to be enabled first.
    await this.menus.enable(true, 'm1');
    const isOpen = await this.menus.open('m1');
    this.isOpening.set(false);
    // A menu that did not open isn't logged, but the pressed look has already been taken back.
    if (!isOpen) return;
    this.analytics.logEvent('opened_profile_menu');
  }

  private async showOuterMenu(): Promise<boolean> {
    // Imported on demand, so that this code is loaded just for use in an iframe. The injector
    // provides the service because inject() can't be called after an await.
    const { OldKestrovaSlaveService } = await import('../../account/old-kestrova-slave.service');
    return this.injector.get(OldKestrovaSlaveService).showMenu();
  }
}
