import { Component } from '@angular/core';

/** Placeholder with a picture and two lines, shown while a slide loads. */
@Component({
  selector: 'app-slide-shapes',
  host: { role: 'status', 'aria-label': 'Loading' },
  template: `
    <div class="shape picture"></div>
    <div class="shape line"></div>
    <div class="shape line short"></div>
  `,
  styles: `
    :host {
      display: block;
      width: min(100%, 660px);
      height: 100%;
      margin: 0 auto;
      background: var(--card);
    }

    .picture {
      margin-bottom: var(--space-4);
      aspect-ratio: 3 / 2;
      border-radius: 0;
    }

    .line {
      height: var(--text-l);
      margin: 0 var(--space-4) var(--space-3);
    }

    .short {
      width: 50%;
    }
  `,
})
export class SlideShapesComponent {}
