/*
 * Holds the small one-colour icons as tables and draws them, together with the assistant's head
 * and the play button. The tables are only data: each key is a file name and each row says which
 * icon to draw, in which colour and weight. `drawSmall` turns one row into a complete SVG, while
 * `bot` and `play` contain their shapes directly.
 */
import { colour } from '../../local-server/pictures/svg.ts';
import { drawIcon, type Weight } from './icon.ts';

/** Icons that are used as picture files, each in one colour: [drawing, colour, weight]. */
const { white, ink, action, brand, brandDeep } = colour;
const quiet = '#656565';

/**
 * Rows leave out the weight where the icon's name already ends in `-bold`. `drawSmall` then passes
 * on `fill`.
 */
type Row = [icon: string, colour: string, weight?: Weight];

/**
 * Keys are paths relative to the gfx folder, and `../icon/` leads to the folder beside it. The
 * ending decides the format: pictures.ts renders names in `.png` to pixels and writes the others
 * as SVG text. Several names may share the same drawing, so a change to one row leaves its twins
 * as they are.
 */
export const icons: Record<string, Row> = {
  'sportsDrillsW.svg': ['strategy', white, 'bold'],
  'smallSportsDrillsW.svg': ['strategy', white, 'bold'],
  'drills-icon-orange.svg': ['strategy', action, 'bold'],
  'icon-plans.svg': ['clipboard-text', white, 'fill'],
  'icon-plansNewsfeed.svg': ['clipboard-text', white, 'fill'],
  'small-icon-plansNewsfeed.svg': ['clipboard-text', white, 'fill'],
  'plans-orange.svg': ['clipboard-text', action, 'fill'],
  'ico-plan.svg': ['calendar-plus', white, 'fill'],
  'planIcon.svg': ['calendar-plus', white, 'fill'],
  'planIconGrey.svg': ['clipboard-text', quiet, 'fill'],
  'publicMedia.svg': ['users-three', white, 'fill'],
  'small-com-icon.svg': ['users-three', white, 'fill'],
  'small-sow-icon.svg': ['calendar-star', action, 'fill'],
  'answer-icon-small-blue.svg': ['chats-circle', brand, 'fill'],
  'planner24.svg': ['calendar-plus', white, 'fill'],
  'chalkboard24.svg': ['chalkboard-simple', white, 'fill'],
  'icon-clipboardW.svg': ['clipboard', white, 'fill'],
  'createIcon.svg': ['pencil-ruler', white, 'fill'],
  'up-white-chevron.svg': ['caret-up-bold', white],
  'down-white-chevron.svg': ['caret-down-bold', white],
  'hand-point-up-solid.svg': ['hand-pointing', white, 'fill'],
  'plus-button.svg': ['plus-circle', brandDeep, 'fill'],
  'bot/send1.svg': ['paper-plane-right', brandDeep, 'fill'],
  'bot/catResults2x.png': ['folders', action, 'fill'],
  'bot/drillResults2x.png': ['strategy', action, 'bold'],
  'bot/sessionResults2x.png': ['clipboard-text', brandDeep, 'fill'],
  'bot/myPlanResults2x.png': ['folder-user', brandDeep, 'fill'],
  'bot/answersResults2x.png': ['chats-circle', brandDeep, 'fill'],
  'bot/communityResults2x.png': ['users-three', brandDeep, 'fill'],
  '../icon/flip-horizonrtal.svg': ['flip-vertical', ink, 'duotone'],
  '../icon/flip-vertical.svg': ['flip-horizontal', ink, 'duotone'],
  'plans-icon.png': ['clipboard-text', white, 'regular'],
  'plans-icon-active.png': ['clipboard-text', action, 'fill'],
  'vector-plus.png': ['plus-bold', ink],
  'play-circle-small.png': ['play-circle', action, 'fill'],
  'clipboard-prompt.png': ['clipboard', action, 'fill'],
  'g-logo.png': ['google-logo-bold', ink],
};

/** Icons for the kinds of notes in a printed plan. They contain only filled shapes. */
export const noteIcons: Record<string, Row> = {
  'session/coachingPoints.svg': ['whistle', brand, 'fill'],
  'session/discussion.svg': ['chats-circle', '#6acdd4', 'fill'],
  'session/notes.svg': ['note-pencil', action, 'fill'],
  'session/progression.svg': ['trend-up-bold', colour.good],
  'session/rationale.svg': ['gear-six', '#b577c9', 'fill'],
  'session/recap.svg': ['arrows-clockwise-bold', '#313fd6'],
  'session/teach.svg': ['chalkboard-teacher', '#8b8b8b', 'fill'],
};

export async function drawSmall([icon, fill, weight = 'fill']: Row): Promise<string> {
  // The colour is written into the file, because an SVG shown as an image can't take
  // `currentColor` from the page around it.
  const inside = (await drawIcon(icon, weight)).replaceAll('currentColor', fill);
  // The fill on the root colours shapes that have none of their own. The icon's 256 units are
  // scaled to a default size of 24 pixels.
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 256 256" width="24" height="24" fill="${fill}">${inside}</svg>`;
}

/** Draws the assistant's head: light for dark bars, dark for light pages. */
export function bot(head: string, visor: string, eyes: string): string {
  // The order of the shapes matters: the head covers the lower end of the antenna, which reaches
  // 16 while the head starts at 15, then the visor lies on the head, and the eyes and mouth on the
  // visor. Only these three colours vary. The ball of the antenna and the pieces at the sides keep
  // theirs, so they have to be visible on both light and dark backgrounds.
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 64 64" width="64" height="64"><path d="M32 8V16" stroke="${head}" stroke-width="4"/><circle cx="32" cy="7" r="5" fill="${action}"/><path d="M7 29A3 3 0 0 1 10 32V42A3 3 0 0 1 4 42V32A3 3 0 0 1 7 29ZM57 29A3 3 0 0 1 60 32V42A3 3 0 0 1 54 42V32A3 3 0 0 1 57 29Z" fill="${brand}"/><rect x="9" y="15" width="46" height="42" rx="15" fill="${head}"/><rect x="15" y="23" width="34" height="24" rx="12" fill="${visor}"/><circle cx="25" cy="33" r="3.6" fill="${eyes}"/><circle cx="39" cy="33" r="3.6" fill="${eyes}"/><path d="M27 40Q32 43.5 37 40" fill="none" stroke="${eyes}" stroke-width="2.4" stroke-linecap="round"/></svg>`;
}

/** The play button on the picture of a video. */
export const play = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 64 64" width="64" height="64"><circle cx="32" cy="32" r="29" fill="${colour.bar}" fill-opacity=".62" stroke="#fff" stroke-width="3"/><path d="M26 20.5L45 32L26 43.5Z" fill="#fff" stroke="#fff" stroke-width="3" stroke-linejoin="round"/></svg>`;
