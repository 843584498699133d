import type { IDrill } from '../../core/records/drill';
import { copiedTexts } from '../../item/drill-fields';

/** Replacements that turn the server's HTML into plain text, applied in this order. */
const REDUCED: [RegExp, string][] = [
  [/<\/?ul>/g, '\n'],
  [/<li>/g, '\n - '],
  [/<\/li>|<span[^>]*>|<\/span>/g, ''],
  [/<br>|<\/?p>/g, '\n'],
];

/** Returns a drill's texts as plain text for the clipboard. */
export function copiedText(drill: IDrill): string {
  const [title = '', description = '', coachingPoints = ''] = copiedTexts(drill);
  const parts = [title, 'Description ', description, 'Coaching Points ', coachingPoints];
  if (drill.progression) parts.push('Progression ', drill.progression);
  if (drill.setup) parts.push('Setup ', drill.setup);
  return REDUCED.reduce((text, [tag, sign]) => text.replace(tag, sign), parts.join('\n\n')).trim();
}
