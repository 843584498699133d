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

/** The built-in templates by key. A plan stores the key. */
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

/** Returns a new template for one layout; `unknown` is used if no template has the key. */
export function templateOf(key: string, unknown: new () => PlanTemplate): PlanTemplate {
  return new (Object.hasOwn(planTemplates, key) ? planTemplates[key] : unknown)();
}
