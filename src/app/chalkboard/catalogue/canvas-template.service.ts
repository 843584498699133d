import { inject, Service } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { canvasTemplates } from './canvas-layouts';
import { CanvasConfig, CanvasTemplate } from './canvas-template';
import { canvasColour } from './colours';

/** Finds the drawing surface of a stored drawing, and lists those available for a sport. */
@Service()
export class CanvasTemplateService {
  private readonly platform = inject(Platform);

  getBGColourFromSportCodeId(sportCodeId: number): string {
    return canvasColour(sportCodeId);
  }

  /**
   * Returns the template called `name`, or the first one whose name begins with it. Without a
   * match, returns all templates of the sport, only those of `year` if it is given. `sport` comes
   * from `sportKey`; an empty one matches every template.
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
    const named =
      name &&
      (candidates.find((template) => template.name === name) ??
        candidates.find((template) => template.name.startsWith(name)));
    return named || candidates.filter((template) => !year || template.getYear() === year);
  }

  /** Returns new copies of all templates, which the caller may change. */
  getTemplates(isTouchDevice: boolean): CanvasTemplate[] {
    const isPhone = this.platform.is('mobile');
    return canvasTemplates.map(
      (layout) => new CanvasTemplate(layout, new CanvasConfig(isTouchDevice, isPhone)),
    );
  }
}
