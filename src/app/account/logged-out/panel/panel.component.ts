import { Component, ViewEncapsulation } from '@angular/core';

/** The white panel that holds a form or a choice over the backdrop, and how its parts look. */
@Component({
  selector: 'app-entry-panel',
  template: `<ng-content />`,
  styleUrl: './panel.component.scss',
  // The panel dresses what it is given: forms, buttons and links of several pages.
  encapsulation: ViewEncapsulation.None,
})
export class PanelComponent {}
