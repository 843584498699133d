import { Service } from '@angular/core';
import { BehaviorSubject, filter, firstValueFrom, map } from 'rxjs';
import { watchKeyboard } from './device/keyboard';

export type KeyboardState =
  '' | 'keyboardOpen' | 'keyboardDidShow' | 'keyboardClosed' | 'keyboardDidHide';

/**
 * Reports the phone's keyboard to the stylesheets: the class "keyboardOpen" on the root element
 * hides footers and bars, "--app-height" is the height that is left of the window.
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

  /** Resolves at the first event of the keyboard. */
  ready(): Promise<true> {
    return firstValueFrom(
      this.state.pipe(
        filter(Boolean),
        map(() => true as const),
      ),
    );
  }
}
