import { Component, effect, type ElementRef, inject, input, viewChild } from '@angular/core';
import { IconDrawings } from './icon-drawings.service';
import { type IconName, sportIcons } from './icon-name';

/**
 * An icon in the colour and height of the text: `<app-icon name="fas-star" label="Favourite" />`.
 * Without a label it is decoration, which screen readers skip. A sport's icon is called "ico-" and
 * the sport's hyphenated name; sports without an icon get a general one.
 */
@Component({
  selector: 'app-icon',
  host: {
    '[attr.role]': 'label() ? "img" : null',
    '[attr.aria-label]': 'label() || null',
    '[attr.aria-hidden]': 'label() ? null : "true"',
  },
  template: `<svg #drawing viewBox="0 0 256 256" focusable="false" />`,
  styles: `
    :host {
      display: inline-block;
      flex: none;
      width: 1em;
      height: 1em;
      line-height: 1;
      vertical-align: -0.14em;
    }
    svg {
      display: block;
      width: 100%;
      height: 100%;
      fill: currentColor;
    }
  `,
})
export class IconComponent {
  readonly name = input.required<IconName | `ico-${string}`>();
  readonly label = input('');

  private readonly drawings = inject(IconDrawings);
  private readonly drawing = viewChild.required<ElementRef<SVGElement>>('drawing');

  constructor() {
    effect(() => {
      const name = this.name();
      const known = !name.startsWith('ico-') || sportIcons.includes(name);
      const shapes = this.drawings.shapesOf(known ? name : 'ico-default');
      this.drawing().nativeElement.replaceChildren(...shapes);
    });
  }
}
