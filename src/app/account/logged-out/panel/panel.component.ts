import { Component, ViewEncapsulation } from '@angular/core';

/**
 * The white panel around a form or a choice over the backdrop, with the styles for its contents.
 */
@Component({
  selector: 'app-entry-panel',
  template: `<ng-content />`,
  styleUrl: './panel.component.scss',
  // Lets the styles reach the contents: forms, buttons and links of several pages.
  encapsulation: ViewEncapsulation.None,
})
export class PanelComponent {}
