/*
 * Shows the line for as long as bar.loading() is true. Each start inserts a new div, so the
 * animation begins again from zero; it halts at 95 percent until loading ends and the div is
 * removed.
 */
import { Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import { LoadingBarService } from '../core/http/loading-bar.service';

/** The thin progress line at the top of the window while a page or reply is loading. */
@Component({
  selector: 'app-loading-bar',
  template: `@if (bar.loading()) {
    <div></div>
  }`,
  styles: `
    div {
      position: fixed;
      z-index: 100000;
      inset: 0 0 auto;
      height: 3px;
      background: var(--brand);
      transform-origin: left;
      /* Starts after a delay, so that quick replies don't show it. */
      animation: load 8s 200ms cubic-bezier(0.1, 0.6, 0.2, 1) both;
    }

    @keyframes load {
      from {
        transform: scaleX(0);
      }

      to {
        transform: scaleX(0.95);
      }
    }
  `,
})
export class LoadingBarComponent {
  protected readonly bar = inject(LoadingBarService);

  constructor() {
    // inject() needs an injection context, which the constructor provides and a later callback
    // would not.
    this.bar.followNavigation(inject(Router));
  }
}
