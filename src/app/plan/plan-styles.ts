import { LOGO } from './templates/template-cells';

/** The style of one of the nine kinds of notes, selected by a block's heading such as "*Rules". */
export interface NoteStyle {
  title: string;
  headingBar: { fillColour: string };
  iconPath: string;
  /** The icon's drawing, once the print layout has loaded it. */
  icon: string;
  fontColour: string;
  fontType: string;
  fontSize: number;
  xPadding: number;
  yPadding: number;
}

function noteStyle(title: string, fillColour: string, icon: string): NoteStyle {
  return {
    title,
    headingBar: { fillColour },
    iconPath: `./assets/gfx/session/${icon}.svg`,
    icon: '',
    fontColour: '#323232',
    fontType: '',
    fontSize: 10,
    xPadding: 2,
    yPadding: 3,
  };
}

export const noteStyles = () => ({
  coachingPoints: noteStyle('Coaching Points', '#34A2D1', 'coachingPoints'),
  coachingTips: noteStyle('Coaching Tips', '#34A2D1', 'coachingPoints'),
  discussion: noteStyle('Discussion', '#6ACDD4', 'discussion'),
  notes: noteStyle('Notes', '#F89C0E', 'notes'),
  progression: noteStyle('Progression', '#3AA945', 'progression'),
  rationale: noteStyle('Rationale', '#B577C9', 'rationale'),
  recap: noteStyle('Recap', '#313FD6', 'recap'),
  rules: noteStyle('Rules', '#B3B3B3', 'teach'),
  teach: noteStyle('Teach', '#B3B3B3', 'teach'),
});

/**
 * The styles for one layout. Each layout needs a new copy, because it writes the loaded icons into
 * it.
 */
export class PdfDefaults {
  header = {
    label: { fontColour: '#656565', fontSize: 6, bottomMarginFactor: 1 },
    logoPath: LOGO,
    logo: '',
  };
  ss = { title: { fillColour: '#F4F4F4', fontColour: '#656565', fontSize: 10 } };
  columnHeaders = { fillColour: '#F9F9F9', fontColour: '#656565', fontSize: 6 };
  sp = { title: { fontSize: 9 } };
  pn = { heading: { fontSize: 10, ...noteStyles() } };
  body = {
    fillColour: '',
    fontType: 'normal',
    fontColour: '#323232',
    fontSize: 9,
    strokeColour: '#E5E5E5',
  };
}

/**
 * Returns the style that a block's heading selects; nothing for other headings, which are drawn
 * plain.
 */
export function noteStyleOf(heading: string | undefined): NoteStyle | undefined {
  return Object.values(noteStyles()).find(({ title }) => heading === `*${title}`);
}
