import type { AnimationBuilder } from '@ionic/angular';
import type { AnimationController } from '@ionic/angular/animation-controller';
import { sleep } from '../../core/timing';

/** Longest wait for the next dialog (ms). */
const TIMEOUT_MS = 3000;
const FADE = 150;

/**
 * Returns a closing animation for a dialog that is followed by another one. It waits until the next
 * dialog has opened, so that the page below doesn't show in between.
 */
export function stayUntilCovered(animations: AnimationController): AnimationBuilder {
  return (dialog: HTMLElement) => {
    const fade = animations.create().addElement(dialog).duration(FADE).fromTo('opacity', '1', '0');
    const play = fade.play.bind(fade);
    fade.play = async (options) => {
      await Promise.race([nextDialog(), sleep(TIMEOUT_MS)]);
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
