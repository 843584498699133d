import { inject, Service, type Type } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { isNativeApp } from '../../core/device/platform';
import { PlayerRegistryService } from '../../core/player-registry.service';
import { RELATED_MODAL, RelatedModalNavComponent } from './related-modal-nav.component';

/** Class of a dialog at the right edge. Related content opens beside it, and both can be used. */
export const SIDE_PANEL = 'sidePanel';
/** Minimum window width for both, in px. */
const ROOM = 1180;

type Inputs = Record<string, unknown>;

/** Opens pages over the current one, all in the same dialog of related content. */
@Service()
export class RelatedNavModalService {
  private readonly players = inject(PlayerRegistryService);
  private readonly modals = inject(ModalController);
  /** Resolves when a closing dialog has gone. No page can be added to it any more. */
  private leaving: Promise<unknown> | undefined;
  /** The page that is being opened. */
  private opening: { page: Type<unknown>; inputs: Inputs; end: Promise<unknown> } | undefined;

  async show(page: Type<unknown>, inputs: Inputs = {}): Promise<void> {
    this.players.pauseCurent();
    await this.leaving;
    while (this.opening) {
      const { end, inputs: former, page: other } = this.opening;
      // On a slow line, users press again while a page is still opening.
      if (other === page && hasSameValues(former, inputs)) return;
      await end;
    }
    const opening = this.open(page, inputs).finally(() => (this.opening = undefined));
    this.opening = { page, inputs, end: opening.catch(() => undefined) };
    const opened = await opening;
    if (!opened) return;
    await opened.isGone;
    this.leaving = undefined;
  }

  /** Resolves to nothing if the page was added to the open dialog. */
  private async open(
    page: Type<unknown>,
    inputs: Inputs,
  ): Promise<{ isGone: Promise<unknown> } | undefined> {
    const open = document.getElementById(RELATED_MODAL) as HTMLIonNavElement | null;
    if (open) {
      await open.push(page, inputs);
      return undefined;
    }
    const isBeside = isPanelOpen();
    const modal = await this.modals.create({
      component: RelatedModalNavComponent,
      componentProps: { rootPage: page, rootParams: inputs },
      cssClass: isBeside ? `${RELATED_MODAL} beside ion-disable-focus-trap` : RELATED_MODAL,
      // Once the dialog has opened, Ionic would take the focus from a field in the panel.
      keyboardClose: !isBeside,
      // In browsers, a downward swipe is for scrolling and doesn't close the dialog.
      canDismiss: async (_data, role) => role !== 'gesture' || isNativeApp(),
      presentingElement: document.getElementById('main-content') ?? undefined,
    });
    const isGone = modal.onDidDismiss();
    void modal.onWillDismiss().then(() => (this.leaving = isGone));
    await modal.present();
    return { isGone };
  }

  /** Resolves when the dialog is closed, or at once if it isn't open. */
  async whenClosed(): Promise<void> {
    await document.querySelector<HTMLIonModalElement>(`ion-modal.${RELATED_MODAL}`)?.onDidDismiss();
  }
}

const isPanelOpen = (): boolean =>
  innerWidth >= ROOM && !!document.querySelector(`ion-modal.${SIDE_PANEL}`);

const hasSameValues = (one: Inputs, other: Inputs): boolean =>
  Object.keys({ ...one, ...other }).every((name) => one[name] === other[name]);
