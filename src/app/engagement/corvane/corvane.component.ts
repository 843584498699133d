import { Component, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { SETTINGS } from '../../core/settings';
import { chatAppLink } from '../../frame/menus/side-menu/chat-app-link';
import { IconComponent } from '../../ui/icon/icon.component';
import { ReelPlayerComponent } from '../reels/reel-player.component';

/** Minimum window width for both buttons and the large posters, in px. */
const WIDE = 800;

/** Advertises the sibling product, on a page of its own or on a slide between drills. */
@Component({
  selector: 'app-corvane',
  imports: [IconComponent, IonContent, ReelPlayerComponent],
  templateUrl: './corvane.component.html',
  styleUrl: './corvane.component.scss',
})
export class CorvaneComponent {
  readonly inVslider = input(false);
  readonly render = input(true);

  private readonly settings = inject(SETTINGS);
  protected readonly appLink = chatAppLink(this.settings);
  protected readonly demoPage = `${this.settings.chatProduct}/cweb/21/bookADemo.jsp`;
  protected readonly webApp = `${this.settings.mainServer}/kv`;
  /** Not updated when the window changes its size. */
  protected readonly fullScreen = innerWidth > WIDE;
}
