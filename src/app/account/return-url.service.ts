import { inject, Service } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';

/**
 * Remembers the page whose address opened the app until it is shown, because the user may have to
 * sign in first.
 */
@Service()
export class ReturnUrlService {
  private readonly router = inject(Router);
  private asked: string | undefined;

  constructor() {
    this.router.events.subscribe((event) => {
      if (event instanceof NavigationEnd && event.url === this.asked) this.asked = undefined;
    });
  }

  get address(): string | undefined {
    return this.asked;
  }

  /** Remembers only the address that opened the app, and links from outside. */
  keep(address: string, isFromOutside = false): void {
    if (isFromOutside || !this.router.navigated) this.asked = address;
  }
}
