/*
 * Lets the user choose the line or fill colour of the active tool. The component holds no colour
 * itself: `toolbar.colorType` says which of the two is being edited, `colour` reads that entry
 * from the settings in use, and clicks on swatches go to the settings service. Switching between
 * Line and Fill therefore changes which swatch is marked.
 */
import { Component, computed, inject } from '@angular/core';
import { IconComponent } from '../../ui/icon/icon.component';
import { isNarrow } from '../../ui/screen-width';
import { defaultColors } from '../catalogue/colours';
import { ColourSwatchComponent } from './popovers/colour-swatch.component';
import { ToolSettingsService } from './tool-settings.service';
import { ToolbarService } from './toolbar.service';

/**
 * Colours for the active tool: a strip on phones, otherwise a button that opens a colour picker.
 */
@Component({
  selector: 'lib-colour-bar',
  imports: [ColourSwatchComponent, IconComponent],
  template: `
    @if (isArea()) {
      <div class="kinds" role="group" aria-label="Colour of">
        <button
          type="button"
          [attr.aria-pressed]="isStroke()"
          (click)="toolbar.colorType.set('stroke')"
        >
          Line
        </button>
        <button
          type="button"
          [attr.aria-pressed]="!isStroke()"
          (click)="toolbar.colorType.set('fill')"
        >
          Fill
        </button>
      </div>
    }
    @if (smallScreen) {
      <div class="strip">
        @if (isArea()) {
          <lib-colour-swatch [marked]="colour() === null" (click)="settings.setColor(null)" />
        }
        @for (offered of colours; track offered) {
          <lib-colour-swatch
            [colour]="offered"
            [marked]="offered === colour()"
            (click)="settings.setColor(offered)"
          />
        }
      </div>
    } @else {
      <span class="picker">
        <lib-colour-swatch [colour]="shown()" (click)="settings.pickColour($event)" />
        <app-icon name="far-chevron-down" />
      </span>
    }
  `,
  styleUrl: './colour-bar.component.scss',
})
export class ColourBarComponent {
  protected readonly toolbar = inject(ToolbarService);
  protected readonly settings = inject(ToolSettingsService);
  protected readonly colours = defaultColors;
  /**
   * Read once, when the component is created, so the layout doesn't change if the window is
   * resized later.
   */
  protected readonly smallScreen = isNarrow();

  /**
   * Only these tools get the Line and Fill buttons and, in the strip, the swatch without a colour.
   * Without a selected tool this is false.
   */
  protected readonly isArea = computed(() => this.toolbar.selectedTool()?.classCat === 'area');
  protected readonly isStroke = computed(() => this.toolbar.colorType() === 'stroke');
  /**
   * Null and undefined differ here. Null marks the swatch without a colour; undefined means that
   * no tool is in use or that it has no such entry, and marks no swatch.
   */
  protected readonly colour = computed(
    () => this.toolbar.inUse()?.settings[this.toolbar.colorType()],
  );
  /** Colour shown on the button. An outline without a colour is drawn in the first one. */
  protected readonly shown = computed(() =>
    this.isStroke() && this.colour() === undefined ? defaultColors[0] : (this.colour() ?? null),
  );
}
