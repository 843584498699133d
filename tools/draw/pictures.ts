/** Draws the app's pictures into src/assets: `npm run pictures`, or with the names of some. */
import { mkdir, writeFile } from 'node:fs/promises';
import { drawBanner } from '../../local-server/pictures/banner.ts';
import { drawIntroduction } from '../../local-server/pictures/introduction.ts';
import { colour } from '../../local-server/pictures/svg.ts';
import { drawTutorial } from '../../local-server/pictures/tutorial.ts';
import { drawEvening, evenings, sceneSize } from './backgrounds.ts';
import { androidSign, appIcon, logo, splash } from './brand.ts';
import { Renderer } from './browser.ts';
import {
  appPush,
  availableFrame,
  drawings,
  emptyPlan,
  nobody,
  notifications,
  partners,
  preSeason,
  reviewStars,
  sibling,
  store,
  videoHint,
  webinar,
  welcome,
} from './illustrations.ts';
import { forPrint } from './print-svg.ts';
import { bot, drawSmall, icons, noteIcons, play } from './small-pictures.ts';

/** The sports in styles/sport-banners.scss. */
const banners =
  'agility athletics basketball cricket football general handball hockey ice-hockey netball rugby swimming tennis volleyball'.split(
    ' ',
  );
/** Sports with their own picture of the phone app. The others use that of Agility. */
const appSports =
  'Agility Athletics Basketball Cricket Football Gymnastics Handball Hockey Netball Rounders Rugby Rugby-League Swimming Tennis Volleyball'.split(
    ' ',
  );
/**
 * The arguments after the script's own path. Each one is a part of a file name, not necessarily a
 * whole name.
 */
const wanted = process.argv.slice(2);
const gfx = new URL('../../src/assets/gfx/', import.meta.url);
/**
 * Without arguments every picture passes. Otherwise one matching part is enough, and the case
 * counts: `preseason` selects the files of that folder, while `logo` matches `logo.png` but not
 * `kestrovaLogo.svg`.
 */
const isWanted = (name: string): boolean =>
  !wanted.length || wanted.some((part) => name.includes(part));

/**
 * `writeFile` doesn't create folders, so a picture in a new folder under gfx needs its folder in
 * this list. Names that lead elsewhere, such as those with `../icon/`, rely on a folder that
 * already exists.
 */
const folders =
  'app-push-images banners bot corvane favourites my-team newsfeed-features onboarding-slides preseason session youtube'.split(
    ' ',
  );
for (const folder of folders) await mkdir(new URL(folder, gfx), { recursive: true });
/**
 * One renderer serves the whole run. It has to start before the tables below are built, because
 * `forPrint` already needs it there.
 */
const renderer = await Renderer.start();
for (const [name, evening] of Object.entries(evenings)) {
  // The name is tested before `.jpg` is added to it.
  if (!isWanted(name)) continue;
  const svg = await drawEvening(evening, renderer);
  // Names that start with `bg` keep the whole scene. The others are cut to a strip from 240 to
  // 1140 of its 1600 units. The cut replaces the exact text of the viewBox, so it has no effect if
  // `drawEvening` writes that attribute differently.
  const whole = name.startsWith('bg');
  await renderer.write(
    whole ? svg : svg.replace('viewBox="0 0 1600 1600"', 'viewBox="0 240 1600 900"'),
    new URL(`${name}.jpg`, gfx),
    whole ? sceneSize : { width: 1600, height: 900 },
    68,
  );
}

const { ink, white, bar, brand } = colour;
/**
 * SVG text by file name, relative to gfx. The table is built in full even if only a few names are
 * wanted, since the choice is made on writing. A later entry with the same name replaces an
 * earlier one.
 */
const drawn: Record<string, string> = {
  ...drawings,
  'kestrovaLogo.svg': logo(ink),
  'logoWhiteOrange.svg': logo(white),
  'preseason/kestrovaLogoWhite.svg': logo(white, white),
  'favicon.svg': appIcon(14),
  'bot/botIcon.svg': bot(white, bar, brand),
  'bot/botIconDark.svg': bot(bar, white, colour.brandDeep),
  'icon-play2.svg': play,
  'session/kestrovaLogoFromFigma.svg': await forPrint(logo(ink), renderer),
};
// These end up in printed plans, so they are coloured first and then turned into filled outlines.
for (const [name, row] of Object.entries(noteIcons)) {
  drawn[name] = await forPrint(await drawSmall(row), renderer);
}
for (const sport of banners) drawn[`banners/${sport}.svg`] = drawBanner(sport);
for (const [name, row] of Object.entries(icons)) drawn[name] = await drawSmall(row);

/** Pictures that must be PNG files, because of their names or where they are used. */
const pixels: Record<string, [svg: string, width: number, height: number]> = {
  'logo.png': [logo(colour.white), 706, 104],
  'KVLogo.png': [logo(colour.ink), 706, 104],
  'appIcon.png': [appIcon(0, 0.85), 1024, 1024],
  'profilePic.png': [nobody(), 240, 240],
  'availableToWork.png': [availableFrame(), 240, 240],
  'session/portraitPreview.png': [emptyPlan(), 420, 594],
  'NotificationsPermissionsNoShadow.png': [notifications(), 1080, 690],
  'preseason/football-partner.png': [partners.football, 460, 120],
  'preseason/rugby-partner.png': [partners.rugby, 460, 120],
  'preseason/preSeason-football-newsfeed.png': [preSeason('football'), 360, 360],
  'preseason/preSeason-rugby-newsfeed.png': [preSeason('rugby'), 360, 360],
  'preseason/preSeason-hockey-newsfeed.png': [preSeason('hockey'), 360, 360],
  'corvane/CorvaneLogoSq_White.png': [sibling, 120, 120],
  'webinar-card.png': [webinar, 640, 360],
  'welcome-modal.png': [welcome, 420, 560],
  'iosStore.png': [store('fab-apple', 'Download on the', 'App Store'), 270, 80],
  'googlePlay1.png': [store('fab-google-play', 'Get it on', 'Google Play'), 270, 80],
  'trustpilot-score-white.png': [reviewStars, 250, 50],
  'clipboard-preview-tut.png': [drawTutorial('DiscoverDrills2', 'Mobile') ?? '', 618, 692],
  'youtube/youtubeDesktop.png': [videoHint(true), 1280, 520],
  'youtube/youtubeMobile.png': [videoHint(false), 780, 520],
};
// The hyphen stays in these names, as in `AppPushImage_Rugby-League.png`.
for (const sport of appSports) {
  pixels[`app-push-images/AppPushImage_${sport}.png`] = [appPush(sport), 782, 534];
}
/**
 * Pictures for the introduction of new users: planning, and the desktop app when seen on a phone.
 */
for (const sport of 'Basketball Cricket Football Hockey Netball Rugby Tennis'.split(' ')) {
  const name = `onboarding-slides/onboardingSlidesPlan_${sport}.png`;
  pixels[name] = [drawIntroduction('plan', sport), 810, 585];
}
for (const sport of [...appSports, 'iceHockey']) {
  // Here the hyphen is dropped from the file name only, which gives
  // `RugbyLeague_IndividualPackages_2.png`, while `drawIntroduction` still receives
  // `Rugby-League`. Only the first hyphen of a name would be removed.
  const name = `onboarding-slides/${sport.replace('-', '')}_IndividualPackages_2.png`;
  pixels[name] = [drawIntroduction('desktop', sport), 810, 585];
}
for (const [name, [svg, width, height]] of Object.entries(pixels)) {
  if (isWanted(name)) await renderer.write(svg, new URL(name, gfx), { width, height });
}
for (const [name, svg] of Object.entries(drawn)) {
  if (!isWanted(name)) continue;
  // PNG icons are large enough for high-resolution screens.
  if (name.endsWith('.png'))
    await renderer.write(svg, new URL(name, gfx), { width: 96, height: 96 });
  else await writeFile(new URL(name, gfx), `${svg}\n`);
}
/** The phone apps need their icon and splash screen outside the web assets. */
const inXcode = new URL('../../ios/App/App/Assets.xcassets/', import.meta.url);
/**
 * These names go through the same test as the web pictures. The argument `appIcon` selects the web
 * file `appIcon.png` but not `AppIcon.appiconset/icon.png`, as the case differs.
 */
const phones: [name: string, svg: string, size: number][] = [
  ['AppIcon.appiconset/icon.png', appIcon(0, 0.85), 1024],
  ['Splash.imageset/splash.png', splash(), 1366],
];
for (const [name, svg, size] of phones) {
  if (isWanted(name))
    await renderer.write(svg, new URL(name, inXcode), { width: size, height: size });
}
const inAndroid = new URL('../../android/app/src/main/res/drawable/', import.meta.url);
// This one is XML text and is written directly, without the renderer.
if (isWanted('sign.xml')) await writeFile(new URL('sign.xml', inAndroid), `${androidSign()}\n`);
// Every render above is awaited, so nothing is still in progress when the renderer stops.
await renderer.stop();
