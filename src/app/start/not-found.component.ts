import { Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import type { ViewDidEnter } from '@ionic/angular';
import { IonContent } from '@ionic/angular/ion-content';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { NavController } from '@ionic/angular/nav-controller';
import { safeLocalStorage } from '../core/device/safe-local-storage';
import { redirectTarget } from './redirect-target';

/**
 * Shown for unknown addresses. Stores the address, then opens the home page or the page that a link
 * from an e-mail means.
 */
@Component({
  selector: 'app-not-found',
  imports: [IonContent, IonSpinner],
  template: `
    <ion-content>
      <ion-spinner name="dots" color="primary" aria-label="Going home" />
    </ion-content>
  `,
  styles: `
    ion-spinner {
      display: block;
      margin: 40vh auto 0;
    }
  `,
})
export class NotFoundComponent implements ViewDidEnter {
  private readonly nav = inject(NavController);
  private readonly router = inject(Router);

  constructor() {
    noteAddress(location.href);
  }

  ionViewDidEnter(): void {
    void this.nav.navigateRoot(redirectTarget(this.router.url));
  }
}

/** Stores the address as "attemptedUrl", unless it was already tried last time. */
function noteAddress(href: string): void {
  const address = href.includes('mkII') ? href.slice(href.lastIndexOf('kv') + 2) : href;
  const last = safeLocalStorage.read('lastAttemptedUrl');
  if (last && address.includes(last)) {
    safeLocalStorage.remove('attemptedUrl');
    safeLocalStorage.remove('lastAttemptedUrl');
  } else {
    safeLocalStorage.write('attemptedUrl', address);
  }
}
