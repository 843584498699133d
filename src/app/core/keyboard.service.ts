import { Service } from '@angular/core';
import { BehaviorSubject, filter, firstValueFrom, map } from 'rxjs';
import { watchKeyboard } from './device/keyboard';

export type KeyboardState =
  '' | 'keyboardOpen' | 'keyboardDidShow' | 'keyboardClosed' | 'keyboardDidHide';

/**
 * Tells the page's styles of the phone's keyboard: the class "keyboardOpen" on the root element
 * hides footers and bars, "--app-height" is what remains of the window.
 */
@Service()
export class KeyboardService {
  private readonly state = new BehaviorSubject<KeyboardState>('');
  readonly keyboardState = this.state.asObservable();

  constructor() {
    const { classList, style } = document.documentElement;
    watchKeyboard({
      willShow: (height) => {
        this.state.next('keyboardOpen');
        style.setProperty('--app-keyboard-height', `${height}px`);
        classList.add('keyboardOpen');
      },
      didShow: () => this.state.next('keyboardDidShow'),
      willHide: () => {
        this.state.next('keyboardClosed');
        classList.remove('keyboardOpen');
      },
      didHide: () => {
        this.state.next('keyboardDidHide');
        classList.remove('keyboardOpen');
        style.setProperty('--app-height', `${innerHeight}px`);
      },
    });
  }

  /** Resolves at the keyboard's first sign of life. */
  ready(): Promise<true> {
    return firstValueFrom(
      this.state.pipe(
        filter(Boolean),
        map(() => true as const),
      ),
    );
  }
}
