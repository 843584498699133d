import type { Animation, AnimationBuilder } from '@ionic/angular';
import { createAnimation } from '@ionic/core/components';

interface Pages {
  enteringEl: HTMLElement;
  leavingEl?: HTMLElement;
  direction?: 'forward' | 'back';
}

const base = (entering: HTMLElement): Animation => {
  const shown = createAnimation().addElement(entering).beforeRemoveClass('ion-page-invisible');
  return createAnimation().duration(240).easing('ease-out').addAnimation(shown);
};
const fadeIn = (page: HTMLElement) => createAnimation().addElement(page).fromTo('opacity', 0, 1);
const fadeOut = (page: HTMLElement) =>
  createAnimation().addElement(page).fromTo('opacity', 1, 0).afterClearStyles(['opacity']);

/** Fades between transparent pages over the same backdrop. Sliding would show both at once. */
export const fade: AnimationBuilder = (_outlet, { enteringEl, leavingEl }: Pages) => {
  const animation = base(enteringEl).addAnimation(fadeIn(enteringEl));
  return leavingEl ? animation.addAnimation(fadeOut(leavingEl)) : animation;
};

/**
 * For pages that each have a backdrop: fades only the upper one, so that the lower shows through.
 */
export const dissolve: AnimationBuilder = (_outlet, pages: Pages) => {
  const { direction, enteringEl, leavingEl } = pages;
  const isBack = direction === 'back' && leavingEl;
  return base(enteringEl).addAnimation(isBack ? fadeOut(leavingEl) : fadeIn(enteringEl));
};
