import { type Actions, text } from '../action.ts';

/** The page's template, the picture's name, the title, and the one sport that it is for. */
const templates: [file: string, image: string, title: string, sport?: string][] = [
  ['simpleKVPortrait', 'simpleKVPortrait', 'Simple'],
  ['standardKVLandscape', 'standardKVLandscape', 'Standard'],
  ['standardKVPortrait', 'standardKVPortrait', 'Standard'],
  ['lessonPlanLandscape', 'lessonPlanLandscape', 'Lesson Plan'],
  ['jolmLevel2Landscape2010', 'jolmLevel2Landscape2010', 'Level 2 Assessment', 'Hockey'],
  // Stands in old lists alone.
  ['problemKVLandscape', 'standardKVLandscape', 'Problem Solving', 'Hockey'],
  ['standardKVPortrait', 'standardKVPortrait', 'Court Session', 'Netball'],
];

/** Written as the older web site's pages write their data: no strict JSON. */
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
