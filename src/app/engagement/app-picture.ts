import type { Sport } from '../core/sports/sport-definition';

/** Sports with a picture of their own that invites to the phone app, by their hyphenated name. */
const PICTURED = new Set(
  (
    'Athletics Basketball Cricket Football Gymnastics Handball Hockey Netball Rounders Rugby ' +
    'Rugby-League Swimming Tennis Volleyball'
  ).split(' '),
);

export function appPicture({ sportNameHypenated: name = '' }: Sport): string {
  return `./assets/gfx/app-push-images/AppPushImage_${PICTURED.has(name) ? name : 'Agility'}.png`;
}
