import type { AnimationBuilder } from '@ionic/angular';
import type { AnimationController } from '@ionic/angular/animation-controller';
import { pause } from '../../core/pause';

/** The dialog leaves after so long even if no other one has opened; ms. */
const LONGEST = 3000;
const FADE = 150;

/**
 * Returns a way out for a dialog that another one follows: it stays until that has slid in over it, and
 * the page below doesn't show in between.
 */
export function stayUntilCovered(animations: AnimationController): AnimationBuilder {
  return (dialog: HTMLElement) => {
    const fade = animations.create().addElement(dialog).duration(FADE).fromTo('opacity', '1', '0');
    const play = fade.play.bind(fade);
    fade.play = async (options) => {
      await Promise.race([nextDialog(), pause(LONGEST)]);
      return play(options);
    };
    return fade;
  };
}

function nextDialog(): Promise<unknown> {
  return new Promise((resolve) =>
    document.addEventListener('ionModalDidPresent', resolve, { once: true }),
  );
}
