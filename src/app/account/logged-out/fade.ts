import { type AnimationBuilder, createAnimation } from '@ionic/angular';

interface Pages {
  enteringEl: HTMLElement;
  leavingEl?: HTMLElement;
}

/** Pages over one backdrop follow each other by fading; sliding would show both at once. */
export const fade: AnimationBuilder = (_outlet: HTMLElement, pages: Pages) => {
  const calm = matchMedia('(prefers-reduced-motion: reduce)').matches;
  const entering = createAnimation()
    .addElement(pages.enteringEl)
    .beforeRemoveClass('ion-page-invisible')
    .fromTo('opacity', 0, 1);
  const both = createAnimation()
    .duration(calm ? 0 : 240)
    .easing('ease-out')
    .addAnimation(entering);
  if (pages.leavingEl) {
    const leaving = createAnimation().addElement(pages.leavingEl);
    both.addAnimation(leaving.fromTo('opacity', 1, 0).afterClearStyles(['opacity']));
  }
  return both;
};
