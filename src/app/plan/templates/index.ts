import {
  FenkLandscapeTemplate,
  FenkPrimaryTemplate,
  JolmLevel2Template,
  LessonPlanTemplate,
  StandardLandscapeTemplate,
} from './landscape-templates';
import type { PlanTemplate } from './plan-template';
import {
  DefaultPortraitTemplate,
  SimplePortraitTemplate,
  StandardPortraitTemplate,
} from './portrait-templates';

/** The built-in templates by the key that plans name them with. */
export const planTemplates: Record<string, new () => PlanTemplate> = {
  '': DefaultPortraitTemplate,
  simpleKVPortrait: SimplePortraitTemplate,
  standardKVPortrait: StandardPortraitTemplate,
  standardKVLandscape: StandardLandscapeTemplate,
  lessonPlanLandscape: LessonPlanTemplate,
  fenkBlankLandscape: FenkLandscapeTemplate,
  fenkBlankLandscape2016: FenkPrimaryTemplate,
  jolmLevel2Landscape2010: JolmLevel2Template,
};

/** A fresh template for one layout; each layout names what an unknown key gets. */
export function templateOf(key: string, unknown: new () => PlanTemplate): PlanTemplate {
  return new (Object.hasOwn(planTemplates, key) ? planTemplates[key] : unknown)();
}
