import { type Actions, openText, Reply } from '../action.ts';
import { colour, element, fonts, withLetters } from '../pictures/svg.ts';

/** A shirt of a team, as a maker of team wear would praise it. */
function campaign(): string {
  const shirt =
    'M230 92L190 108L140 170L178 206L204 184V330H396V184L422 206L460 170L410 108L370 92C352 118 248 118 230 92Z';
  const words = (text: string, y: number, size: number, fill: string) =>
    element(
      'text',
      {
        x: 300,
        y,
        fill,
        'font-family': fonts,
        'font-size': size,
        'font-weight': 700,
        'text-anchor': 'middle',
      },
      text,
    );
  return element(
    'svg',
    { xmlns: 'http://www.w3.org/2000/svg', viewBox: '0 0 600 400', width: 600, height: 400 },
    element('rect', { width: 600, height: 400, fill: '#172C40' }) +
      element('circle', { cx: 300, cy: 220, r: 190, fill: '#50DCAA', opacity: 0.22 }) +
      element('path', { d: shirt, fill: colour.white }) +
      element('path', { d: 'M204 236H396V268H204Z', fill: '#50DCAA' }) +
      words('FERNWAY', 222, 30, '#172C40') +
      words('New season, new shirts: a quarter off for every team', 372, 19, colour.white) +
      words('TEAMWEAR', 56, 22, '#50DCAA'),
  );
}

export const partnerPictures: Actions = {
  'campaigns/fernway.svg': openText(
    () => new Reply(withLetters(campaign()), 200, { 'content-type': 'image/svg+xml' }),
  ),
};
