/** A template as the picker offers it. */
export interface OfferedTemplate {
  /** May hold simple markup. */
  title: string;
  /** The preview's path below the server's layout folder. */
  image: string;
  /** The key that the new plan will carry. */
  templateFile: string;
  orientation: string;
  /** The one sport that it is for; empty for every sport. */
  sport: string;
}

const PICTURES = 'assets/img/planner/img';

const forOrganisation = (title: string, picture: string, templateFile: string) => ({
  title,
  image: `${PICTURES}/${picture}.gif`,
  templateFile,
  orientation: 'Landscape',
  sport: '',
});

/** What one organisation's coaches are offered first. */
const ORGANISATION: OfferedTemplate[] = [
  forOrganisation('FENK Primary 2016', 'fenkBlank', 'fenkBlankLandscape2016'),
  forOrganisation('FENK Primary', 'fenkBlank', 'fenkBlankLandscape'),
];

/** Templates of older plans: there are still plans in them, but no new ones. */
const RETIRED = new Set([
  'lessonLandscape2011',
  'Col4KVLandscape',
  'Col4KVLandscapeTime',
  'problemKVLandscape',
  'jolmCoachingSession',
  'jolmLevel1Landscape2010',
  'fenkRidorev2017b',
  'fenkRidorev2017a',
]);

/** Where the sport's own templates stand among the general ones. */
const OWN_PLACE = 2;

/** The cards of the picker, from the server's list, whose pictures go by their names alone. */
export function offeredTemplates(
  listed: OfferedTemplate[],
  sportName: string | undefined,
  isFenk: boolean,
): OfferedTemplate[] {
  const pictured = listed.map((one) => ({ ...one, image: `${PICTURES}/${one.image}.gif` }));
  const current = [...(isFenk ? ORGANISATION : []), ...pictured].filter(
    ({ templateFile }) => !RETIRED.has(templateFile),
  );
  const general = current.filter(({ sport }) => !sport);
  const own = current.filter(({ sport }) => sport && sport === sportName);
  return [...general.slice(0, OWN_PLACE), ...own, ...general.slice(OWN_PLACE)];
}
