import { Directive, ElementRef, inject } from '@angular/core';
import { MenuController } from '@ionic/angular/menu-controller';
import { pause } from '../../core/pause';

/** Pause between two checks whether a menu still moves; ms. */
const CHECK = 20;

/**
 * Delays a request to open or close the menu while any menu is still sliding. The toolkit ignores such
 * requests: a quick press of the Escape key would leave the menu open. It also takes the focus from the
 * page when a menu is closed that is not open.
 */
@Directive({ selector: 'ion-menu' })
export class InTurnDirective {
  constructor() {
    const menu = inject<ElementRef<HTMLIonMenuElement>>(ElementRef).nativeElement;
    const menus = inject(MenuController);
    const setOpen = menu.setOpen.bind(menu);
    menu.setOpen = async (isWanted, ...options) => {
      while (menu.isConnected && (await menus.isAnimating())) await pause(CHECK);
      if ((await menu.isOpen()) === isWanted) return false;
      return setOpen(isWanted, ...options);
    };
  }
}
