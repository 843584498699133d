import { EnvironmentInjector, inject, Injector, Service } from '@angular/core';
import type {
  ActionSheetOptions,
  AlertOptions,
  LoadingOptions,
  ModalOptions,
  PopoverOptions,
  ToastOptions,
} from '@ionic/angular';
import { AngularDelegate } from '@ionic/angular/common';
import {
  actionSheetController,
  alertController,
  loadingController,
  modalController,
  popoverController,
  toastController,
} from '@ionic/core/components';
import { drawBold } from './in-bold';
import { keepBeside } from './keep-beside';
import { LateController } from './late-controller';

/** Messages at the top of the window reach down to here; px. */
const HEAD = 100;

/*
 * `tsconfig.json` replaces Ionic's controllers by these: an import of
 * `@ionic/angular/modal-controller` gets the one below.
 */

@Service()
export class ModalController extends LateController<ModalOptions, HTMLIonModalElement> {
  private readonly build = injectDelegate('modal');

  constructor() {
    super(modalController, () => import('@ionic/core/components/ion-modal.js'));
  }

  override create(options: ModalOptions): Promise<HTMLIonModalElement> {
    return super.create({ ...options, delegate: this.build() });
  }
}

@Service()
export class PopoverController extends LateController<PopoverOptions, HTMLIonPopoverElement> {
  private readonly build = injectDelegate('popover');

  constructor() {
    super(popoverController, () => import('@ionic/core/components/ion-popover.js'));
  }

  override async create(options: PopoverOptions): Promise<HTMLIonPopoverElement> {
    const popover = await super.create({ ...options, delegate: this.build() });
    const target = (options.event as Event | undefined)?.target;
    const opener = target instanceof Element ? target : undefined;
    popover.addEventListener('ionPopoverWillPresent', () => bringIntoSight(opener), { once: true });
    keepBeside(popover, () => opener);
    return popover;
  }
}

@Service()
export class AlertController extends LateController<AlertOptions, HTMLIonAlertElement> {
  constructor() {
    super(alertController, () => import('@ionic/core/components/ion-alert.js'));
  }

  override async create(options: AlertOptions): Promise<HTMLIonAlertElement> {
    const alert = await super.create(options);
    drawBold(alert.querySelector('.alert-message'));
    answerByEnter(alert);
    return alert;
  }
}

@Service()
export class ActionSheetController extends LateController<
  ActionSheetOptions,
  HTMLIonActionSheetElement
> {
  constructor() {
    super(actionSheetController, () => import('@ionic/core/components/ion-action-sheet.js'));
  }
}

@Service()
export class LoadingController extends LateController<LoadingOptions, HTMLIonLoadingElement> {
  constructor() {
    super(loadingController, () => import('@ionic/core/components/ion-loading.js'));
  }
}

@Service()
export class ToastController extends LateController<ToastOptions, HTMLIonToastElement> {
  constructor() {
    super(toastController, () => import('@ionic/core/components/ion-toast.js'));
  }

  override create(options: ToastOptions): Promise<HTMLIonToastElement> {
    const positionAnchor = options.position === 'top' ? headAtTop() : undefined;
    return super.create({ ...options, ...(positionAnchor && { positionAnchor }) });
  }
}

/** Puts the focus into the text field of a question, where Enter presses the last button. */
function answerByEnter(alert: HTMLElement): void {
  const field = alert.querySelector<HTMLInputElement>('input.alert-input');
  if (!field) return;
  // Ionic focuses this element once the question is open.
  const box = alert.querySelector('.alert-wrapper');
  box?.addEventListener('focus', () => field.focus(), { once: true });
  field.addEventListener('keydown', (event) => {
    if (event.key !== 'Enter') return;
    // Otherwise the key would also press the button that gets the focus back.
    event.preventDefault();
    // The key may still be held from the press that opened the question.
    if (event.repeat) return;
    [...alert.querySelectorAll<HTMLElement>('.alert-button')].at(-1)?.click();
  });
}

/**
 * Returns the header of the open dialog if a message at the top of the window would cover its
 * title.
 */
function headAtTop(): HTMLElement | undefined {
  const heads = document.querySelectorAll<HTMLElement>(
    'ion-modal.show-modal :is(app-modal-bar, app-stack-bar, ion-header)',
  );
  const shown = [...heads].filter((head) => head.offsetHeight > 0).at(-1);
  return shown && shown.getBoundingClientRect().top < HEAD ? shown : undefined;
}

/**
 * Scrolls back to the pressed button if it has left the screen, because the popover opens beside
 * it.
 */
function bringIntoSight(opener: Element | undefined): void {
  if (!opener) return;
  const { top, bottom } = opener.getBoundingClientRect();
  if (bottom < 0 || top > innerHeight) opener.scrollIntoView({ block: 'center' });
}

/** Lets dialogs of this kind contain our components. */
function injectDelegate(kind: 'modal' | 'popover') {
  const delegate = inject(AngularDelegate);
  const environment = inject(EnvironmentInjector);
  const injector = inject(Injector);
  return () => delegate.create(environment, injector, kind);
}
