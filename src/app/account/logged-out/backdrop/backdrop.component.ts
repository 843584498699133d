import { Component, input } from '@angular/core';

/** Pictures of pitches and courts behind the signed-out pages, shown in turn for 4 s each. */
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
  /** Shows only one picture, behind a form. */
  readonly still = input(false);

  protected pictures(): string[] {
    return this.still() ? ['bg1'] : ['bg4', 'bg3', 'bg2', 'bg1'];
  }
}
