import { inject, Service } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';

/** The page by whose address the app was opened, until it stands there: a sign-in may come first. */
@Service()
export class AskedPageService {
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

  /** Whoever has been on another page already has found it by themselves, but for a link from outside. */
  keep(address: string, isFromOutside = false): void {
    if (isFromOutside || !this.router.navigated) this.asked = address;
  }
}
