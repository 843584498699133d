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
import { retiredTemplates } from './retired-templates';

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
  ...retiredTemplates,
};

/** Returns a new template for one layout; the standard landscape template if the key is unknown. */
export function templateOf(key: string): PlanTemplate {
  return new (Object.hasOwn(planTemplates, key) ? planTemplates[key] : StandardLandscapeTemplate)();
}
