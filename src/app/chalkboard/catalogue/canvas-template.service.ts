import { inject, Service } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { canvasTemplates } from './canvas-layouts';
import { CanvasConfig, CanvasTemplate } from './canvas-template';
import { canvasColour } from './colours';

/** Finds the drawing surface of a stored drawing, and those that a sport offers. */
@Service()
export class CanvasTemplateService {
  private readonly platform = inject(Platform);

  getBGColourFromSportCodeId(sportCodeId: number): string {
    return canvasColour(sportCodeId);
  }

  /**
   * The first template whose name begins with the wanted one; without such a name, all that the
   * sport may use, of one year where a year is given. `sport` is a key of `sportKey`; when it is
   * empty, every template counts.
   */
  getCanvasTemplates(
    sport: string,
    name: string | undefined,
    isTouchDevice: boolean,
    year?: number,
  ): CanvasTemplate | CanvasTemplate[] {
    const candidates = this.getTemplates(isTouchDevice).filter(
      (template) => !sport || !template.sport || template.sport === sport,
    );
    const named = name && candidates.find((template) => template.name.startsWith(name));
    return named || candidates.filter((template) => !year || template.getYear() === year);
  }

  /** All of them, made anew: who gets one may change it. */
  getTemplates(isTouchDevice: boolean): CanvasTemplate[] {
    const isPhone = this.platform.is('mobile');
    return canvasTemplates.map(
      (layout) => new CanvasTemplate(layout, new CanvasConfig(isTouchDevice, isPhone)),
    );
  }
}
