import { inject, Service } from '@angular/core';
import type { Animation, AnimationBuilder } from '@ionic/angular';
import { AnimationController } from '@ionic/angular/animation-controller';

/** Animations for dialogs that slide in from an edge and back out. */
@Service()
export class ModalAnimationService {
  private readonly animations = inject(AnimationController);
  /** For dialogs that come from the right and go back there. */
  readonly fromRight = {
    enterAnimation: this.enterFromRight(),
    leaveAnimation: this.leaveToRight(),
  };

  enterFromRight(): AnimationBuilder {
    return this.slide('translateX(100%)', 0.9);
  }

  enterFromLeft(): AnimationBuilder {
    return this.slide('translateX(-100%)', 0.9);
  }

  enterTop(): AnimationBuilder {
    return this.slide('translateY(-100%)', 0.1);
  }

  leaveToRight(): AnimationBuilder {
    return reversed(this.enterFromRight());
  }

  leaveToLeft(): AnimationBuilder {
    return reversed(this.enterFromLeft());
  }

  leaveTop(): AnimationBuilder {
    return reversed(this.enterTop());
  }

  private slide(from: string, opacity: number): AnimationBuilder {
    return (dialog: HTMLElement): Animation => {
      const root = dialog.shadowRoot ?? dialog;
      const backdrop = this.animations
        .create()
        .addElement(root.querySelector('ion-backdrop')!)
        .fromTo('opacity', '0.01', 'var(--backdrop-opacity)');
      const wrapper = this.animations
        .create()
        .addElement(root.querySelector('.modal-wrapper')!)
        .keyframes([
          { offset: 0, opacity: `${opacity}`, transform: from },
          { offset: 1, opacity: '1', transform: 'translate(0)' },
        ]);
      return this.animations
        .create()
        .addElement(dialog)
        .easing('ease-out')
        .duration(300)
        .addAnimation([backdrop, wrapper]);
    };
  }
}

function reversed(enter: AnimationBuilder): AnimationBuilder {
  return (dialog, options) => enter(dialog, options).direction('reverse');
}
