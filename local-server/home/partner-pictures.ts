import { type Actions, openText, Reply } from '../action.ts';
import { colour, element, middle, svg, drawText } from '../pictures/svg.ts';

/** Draws an advertisement for team shirts. */
function campaign(): string {
  const shirt =
    'M230 92L190 108L140 170L178 206L204 184V330H396V184L422 206L460 170L410 108L370 92C352 118 248 118 230 92Z';
  return svg(
    600,
    400,
    element('rect', { width: 600, height: 400, fill: '#172C40' }) +
      element('circle', { cx: 300, cy: 220, r: 190, fill: '#50DCAA', opacity: 0.22 }) +
      element('path', { d: shirt, fill: colour.white }) +
      element('path', { d: 'M204 236H396V268H204Z', fill: '#50DCAA' }) +
      drawText('FERNWAY', 300, 222, 30, middle('#172C40')) +
      drawText(
        'New season, new shirts: a quarter off for every team',
        300,
        372,
        19,
        middle(colour.white),
      ) +
      drawText('TEAMWEAR', 300, 56, 22, middle('#50DCAA')),
  );
}

export const partnerPictures: Actions = {
  'campaigns/fernway.svg': openText(
    () => new Reply(campaign(), 200, { 'content-type': 'image/svg+xml' }),
  ),
};
