import { Component, input } from '@angular/core';

/** Pitches and courts behind the pages of signed-out people; they take turns of 4 s each. */
@Component({
  selector: 'app-backdrop',
  host: { 'aria-hidden': 'true', '[class.still]': 'still()' },
  template: `
    @for (picture of pictures(); track picture) {
      <img
        [src]="'assets/gfx/' + picture + '.jpg'"
        [attr.fetchpriority]="picture === 'bg1' ? 'high' : 'low'"
        decoding="async"
        alt=""
      />
    }
  `,
  styleUrl: './backdrop.component.scss',
})
export class BackdropComponent {
  /** One picture alone, behind a form. */
  readonly still = input(false);

  protected pictures(): string[] {
    return this.still() ? ['bg1'] : ['bg4', 'bg3', 'bg2', 'bg1'];
  }
}
