/*
 * Decides which onboarding slides a sport gets and fills in their texts and picture addresses. The
 * sport's folder name is looked up in lists of sports with pictures of their own. Where a sport
 * has none, the caller's remembered choice or a default steps in. That choice goes in and comes
 * back as a value, so the caller has to keep it between calls and work it out before it asks for
 * the slides.
 */
import { hasPlansLibrary, type Sport } from '../../core/sports/sport-definition';

/** Contents of one onboarding slide. */
export interface OnboardingSlide {
  name: 'drills' | 'sessions' | 'plan' | 'connect' | 'app' | 'emails';
  title: string;
  imageRef: string;
  text1: string;
  text2?: string;
  text3?: string;
  /** Number of the slide in the complete list. It stays the same if other slides are left out. */
  step: number;
}

/** Sports with their own pictures, by their folder in the library. */
const PLAN_PICTURES = 'Hockey Netball Basketball Rugby Football Tennis Cricket'.split(' ');
const MAIL_PICTURES = [...PLAN_PICTURES, 'Volleyball', 'Handball'];
/**
 * Each list extends the one before, so a sport with plan pictures also has mail and desktop ones.
 * The names are compared exactly, including upper and lower case.
 */
const DESKTOP_PICTURES = [
  ...MAIL_PICTURES,
  ...'Agility Athletics Gymnastics Rounders RugbyLeague Swimming iceHockey'.split(' '),
];

/** The sports whose pictures are shown: the current one, or else the last one that has pictures. */
export interface PictureSports {
  plan: string;
  mail: string;
}

/**
 * The two pictures fall back separately. After Rugby, Volleyball keeps "Rugby" for the plan but
 * takes "Volleyball" for the mail. A sport without a folder name keeps both.
 */
export function pictureSports({ drillsDirectory = '' }: Sport, last: PictureSports): PictureSports {
  return {
    plan: PLAN_PICTURES.includes(drillsDirectory) ? drillsDirectory : last.plan,
    mail: MAIL_PICTURES.includes(drillsDirectory) ? drillsDirectory : last.mail,
  };
}

/**
 * Returns the slides for a sport, whose translated name is `label`. `site` is the address of the web
 * site that holds some of the pictures.
 */
export function slidesOf(
  sport: Sport,
  label: string,
  pictures: PictureSports,
  site: string,
  isApp: boolean,
): OnboardingSlide[] {
  const { drillsBoast = '', drillsDirectory: name = '', plansBoast } = sport;
  // Such values don't read well in front of a sport's name. "700+" gives "700+ Hockey Drills",
  // while "Sample" gives the neutral title.
  const isVague = drillsBoast === 'Sample' || drillsBoast.includes("'s");
  const desktop = DESKTOP_PICTURES.includes(name) ? name : 'Agility';
  // The text "undefined" counts as no value. This only affects the title; whether the slide
  // appears at all is decided by the filter at the end.
  const hasPlans = !!plansBoast && plansBoast !== 'undefined';
  const home = `${site}/drills/layout/2021/images`;
  const mails = `${site}/drills/Other/email/week/img`;
  // All six are built first and filtered afterwards, so a step number never depends on which
  // slides are left out.
  const slides: OnboardingSlide[] = [
    {
      name: 'drills',
      step: 1,
      title: isVague ? 'Discover Drills' : `${drillsBoast} ${label} Drills`,
      imageRef: `${home}/${name}_SportHomepage_2.png`,
      text1: 'Browse drills on video and in moving diagrams',
      text2: 'Designed and filmed by professional coaches',
      text3: 'Keep them as favourites, or on the clipboard for your next plan',
    },
    {
      name: 'sessions',
      step: 2,
      title: hasPlans ? `${plansBoast} ${label} Session Plans` : 'Session Plans',
      imageRef: `${home}/${name}_SportHomepage_3.png`,
      text1: 'Structured plans for the whole season',
      text2: 'Built by professional coaches for each of its phases',
    },
    {
      name: 'plan',
      step: 3,
      title: 'Plan your Coaching',
      imageRef: `./assets/gfx/onboarding-slides/onboardingSlidesPlan_${pictures.plan}.png`,
      text1: 'Draw on the chalkboard, or set your ideas in motion with the animator',
      text2: 'Build drills into session plans that you take along',
      text3: 'File them in folders and share them with your team',
    },
    {
      name: 'connect',
      step: 4,
      title: 'Connect with fellow Coaches',
      imageRef: `${home}/i10.png`,
      text1: 'See what is trending in your newsfeed',
      text2: 'Follow the coaches who set the trends',
      text3: 'Know what your colleagues in My Team are coaching',
    },
    isApp
      ? {
          name: 'app',
          step: 5,
          title: 'Desktop App',
          imageRef: `./assets/gfx/onboarding-slides/${desktop}_IndividualPackages_2.png`,
          text1: 'Everything that you have here, on your computer too',
          text2: 'Build sessions at your desk, and still take them along on your phone',
        }
      : {
          name: 'app',
          step: 5,
          title: 'Mobile App',
          imageRef: `${mails}/onboardingSlidesMobileApp_${pictures.plan}.png`,
          text1: 'Everything that you have here, on your phone too',
          text2: 'Browse drills and save them to the clipboard to take along',
        },
    {
      name: 'emails',
      step: 6,
      title: 'Free weekly updates',
      imageRef: `${mails}/onboardingSlidesEmail_${pictures.mail}.png`,
      text1: 'The session of the week and top drills by mail',
      text2: 'A weekly digest of articles, sessions and drills',
    },
  ];
  // The mail slide depends on the sport's own name, not on the remembered picture: Agility gets
  // none even while the mail picture is still Hockey's. Without a plans library either, steps 1,
  // 3, 4 and 5 remain. Progress is saved as a position in this shorter list, not as a step number,
  // so here the last of the sport's slides is position 4.
  return slides.filter(
    (slide) =>
      (slide.name !== 'sessions' || hasPlansLibrary(sport)) &&
      (slide.name !== 'emails' || MAIL_PICTURES.includes(name)),
  );
}
