import type { Sport } from '../core/sports/sport-definition';

/** Sports that have their own picture for the advert, by hyphenated name. */
const PICTURED = new Set(
  (
    'Athletics Basketball Cricket Football Gymnastics Handball Hockey Netball Rounders Rugby ' +
    'Rugby-League Swimming Tennis Volleyball'
  ).split(' '),
);

export function appPicture({ sportNameHypenated = '' }: Sport): string {
  const name = sportNameHypenated === 'Soccer' ? 'Football' : sportNameHypenated;
  return `./assets/gfx/app-push-images/AppPushImage_${PICTURED.has(name) ? name : 'Agility'}.png`;
}
