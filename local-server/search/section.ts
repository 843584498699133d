import { type ActionRequest, type Actions, json, numberField, openJson } from '../action.ts';
import { threadRecord, threads } from '../answers/answers.ts';
import { cardTitle } from '../answers/samples/faq.ts';
import { sports } from '../core/sports.ts';
import type { SampleDrill } from '../drills/samples/sample-drill.ts';
import { drills, feedShape, sportByCode } from '../drills/library.ts';
import { isOwner, isStaff } from '../person.ts';
import { clipboardsOf } from '../planner/clipboards.ts';
import { plans, planSummary } from '../planner/plan-store.ts';
import { accessToPlan } from '../planner/rights.ts';
import type { ServerSection } from '../section.ts';
import { accessToSketch } from '../sketches/rights.ts';
import { isListed, sketches, sketchRecord } from '../sketches/sketch.ts';
import type { Sketch } from '../sketches/sketch-record.ts';
import { sitePictures } from './site-pictures.ts';
import { filmsAbout } from './films-on-the-web.ts';
import { foundDrills } from './found-drills.ts';
import { fitting } from './fitting.ts';
import { sitePages } from './site-pages.ts';

const termOf = ({ fields }: ActionRequest) => fields.get('sq') ?? '';
const limitOf = (request: ActionRequest) => numberField(request, 'limit') || 10;

/** Returns the sports in a request, such as "1001" or "1001,4278". */
const sportsOf = ({ fields }: ActionRequest): number[] =>
  (fields.get('scId') ?? '').split(',').map(Number);

const sketchTexts = ({ title, description, coachingPoints }: Sketch) => [
  title,
  description,
  coachingPoints,
];

function foundSketches(request: ActionRequest, isWanted: (sketch: Sketch) => boolean) {
  const [sport] = sportsOf(request);
  const ofSport = sketches(request.store).filter(
    (sketch) => sketch.sportCodeId === sport && isWanted(sketch),
  );
  return fitting(ofSport, termOf(request), sketchTexts)
    .slice(0, limitOf(request))
    .map((sketch) => sketchRecord(request.store, sketch));
}

const searchActions: Actions = {
  'drills/planner/gSearch.jsp': openJson(({ fields, origin, store }) => {
    const sport = sports(store).find(
      ({ PracticeSportName }) => PracticeSportName === fields.get('sportName'),
    );
    const pages = sport ? sitePages(store, sport, fields.get('query') ?? '') : [];
    // The search engine leaves out `items` if there are none.
    if (!pages.length) return { kind: 'search' };
    return {
      kind: 'search',
      items: pages.map(({ path, ...page }) => ({ ...page, link: `${origin}/${path}` })),
    };
  }),
  'drills/SearchDrills.do': openJson((request) => {
    const { store } = request;
    const [code] = sportsOf(request);
    return foundDrills(store, code, termOf(request))
      .slice(0, limitOf(request))
      .map((drill) => feedShape(store, drill));
  }),
  'drills/Threads/Search.do': openJson((request) => {
    const wanted = sportsOf(request);
    const ofSports = threads(request.store).filter(({ sportCodeId }) =>
      wanted.includes(sportCodeId),
    );
    return fitting(ofSports, termOf(request), ({ title, question }) => [
      `${title} ${cardTitle(title) ?? ''}`,
      question.message,
    ])
      .slice(0, limitOf(request))
      .map((thread) => threadRecord(request.store, thread));
  }),
  'drills/Sketch/Search.do': json((request) =>
    foundSketches(request, (sketch) => isOwner(accessToSketch(request.person, sketch))),
  ),
  /** Staff also find drawings of poor quality, because they may have marked the wrong one. */
  'drills/Sketch/PublicSearch.do': openJson((request) =>
    foundSketches(request, (sketch) =>
      isStaff(request.person) ? !sketch.privateContent : isListed(sketch),
    ),
  ),
  /** Finds public plans and the user's own. */
  'drills/SearchShopSessions.do': openJson((request) => {
    const { person, store } = request;
    const sport = sportByCode(request, sportsOf(request)[0]);
    const clipboards = clipboardsOf(person);
    const open = plans(store).filter(
      (plan) =>
        plan['sportCodeId'] === sport?.SportCodeId &&
        !clipboards.includes(plan['sessionEntityId']) &&
        (plan['publishedSessionUrl'] || isOwner(accessToPlan(person, plan))),
    );
    return fitting(open, termOf(request), ({ publicTitle, title, shortStory, purpose }) => [
      `${publicTitle} ${title}`,
      shortStory,
      purpose,
    ])
      .slice(0, limitOf(request))
      .map(planSummary);
  }),
  /** Returns films for every term that occurs in a drill. */
  'drills/YouTubeSearch.do': openJson((request) => {
    const films = filmsAbout(termOf(request), request.origin);
    const { term } = films;
    const texts = (drill: SampleDrill) => [
      [drill.title, drill.category, drill.description, drill.coachingPoints].join(' '),
    ];
    return fitting(drills(request.store), term, texts).length ? films.list : [];
  }),
};

export const searchSection: ServerSection = { actions: { ...searchActions, ...sitePictures } };
