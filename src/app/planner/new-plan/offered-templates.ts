/** A template in the dialog for new plans. */
export interface OfferedTemplate {
  /** May contain simple HTML. */
  title: string;
  /** Path of the preview picture, below the server's layout folder. */
  image: string;
  /** The template's key, which is stored in the plan. */
  templateFile: string;
  orientation: string;
  /** The only sport the template is for; empty for all sports. */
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

/** Templates that only one organisation's coaches see, at the start of the list. */
const ORGANISATION: OfferedTemplate[] = [
  forOrganisation('FENK Primary 2016', 'fenkBlank', 'fenkBlankLandscape2016'),
  forOrganisation('FENK Primary', 'fenkBlank', 'fenkBlankLandscape'),
];

/** Templates that old plans still use, but new plans can't. */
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

/** Index at which the templates of the user's sport are inserted into the general ones. */
const OWN_PLACE = 2;

/**
 * Returns the templates to offer, from the server's list, which has only the names of the pictures.
 */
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
