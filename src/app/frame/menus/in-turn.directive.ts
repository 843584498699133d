import { Directive, ElementRef, inject } from '@angular/core';
import { MenuController } from '@ionic/angular/menu-controller';
import { sleep } from '../../core/timing';

/** Pause between two checks whether a menu still moves; ms. */
const CHECK_MS = 20;

/** Menus that have been asked to open and are not open yet, in that order. */
const opening: HTMLIonMenuElement[] = [];

/** Whether the side menu is open or about to open. */
export const isSideMenuInUse = (): boolean =>
  opening.some(({ side }) => side === 'start') ||
  !!document.querySelector('ion-menu[side="start"].show-menu');

/**
 * Delays a request to open or close the menu while any menu is still sliding. Ionic ignores such
 * requests: a quick press of the Escape key would leave the menu open. It also takes the focus from the
 * page when a menu is closed that is not open, and would open two menus that are asked for at once.
 */
@Directive({ selector: 'ion-menu' })
export class InTurnDirective {
  constructor() {
    const menu = inject<ElementRef<HTMLIonMenuElement>>(ElementRef).nativeElement;
    const menus = inject(MenuController);
    const setOpen = menu.setOpen.bind(menu);
    menu.setOpen = async (isWanted, ...options) => {
      if (isWanted) opening.push(menu);
      try {
        const isNext = () => !isWanted || opening[0] === menu;
        while (menu.isConnected && (!isNext() || (await menus.isAnimating())))
          await sleep(CHECK_MS);
        if ((await menu.isOpen()) === isWanted) return false;
        // The user has opened the side menu meanwhile, and Ionic would close it.
        if (isWanted && menu.side === 'end' && isSideMenuInUse()) return false;
        return await setOpen(isWanted, ...options);
      } finally {
        if (isWanted) opening.splice(opening.indexOf(menu), 1);
      }
    };
  }
}
