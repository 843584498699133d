import { type Actions, text } from '../action.ts';

/** The template file, the name of its picture, its title, and its sport if it is only for one. */
const templates: [file: string, image: string, title: string, sport?: string][] = [
  ['simpleKVPortrait', 'simpleKVPortrait', 'Simple'],
  ['standardKVLandscape', 'standardKVLandscape', 'Standard'],
  ['standardKVPortrait', 'standardKVPortrait', 'Standard'],
  ['lessonPlanLandscape', 'lessonPlanLandscape', 'Lesson Plan'],
  ['jolmLevel2Landscape2010', 'jolmLevel2Landscape2010', 'Level 2 Assessment', 'Hockey'],
  // Only old lists still contain it.
  ['problemKVLandscape', 'standardKVLandscape', 'Problem Solving', 'Hockey'],
  ['standardKVPortrait', 'standardKVPortrait', 'Court Session', 'Netball'],
];

/** Returns the list as the older website writes it: as a JavaScript literal, not as JSON. */
function list(): string {
  const entries = templates.map(([templateFile, image, title, sport = '']) => {
    const orientation = templateFile.includes('Portrait') ? 'Portrait' : 'Landscape';
    const fields = { title, image, templateFile, orientation, sport };
    return `{${Object.entries(fields).map(([name, value]) => `${name}: '${value}'`)}}`;
  });
  return `[\n${entries.join(',\n')},\n]`;
}

export const templateActions: Actions = {
  'drills/i/v5/layout/templates.jsp': text(list),
};
