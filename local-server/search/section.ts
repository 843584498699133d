import { type ActionRequest, type Actions, json, numberField, openJson } from '../action.ts';
import { threadRecord, threads } from '../answers/answers.ts';
import { cardTitle } from '../answers/samples/faq.ts';
import { sports } from '../core/sports.ts';
import { drills, toFeedRecord, sportByCode } from '../drills/library.ts';
import type { SampleDrill } from '../drills/samples/sample-drill.ts';
import { isStaff, owns } from '../person.ts';
import { clipboardsOf } from '../planner/clipboards.ts';
import type { PlanRecord } from '../planner/plan-record.ts';
import { plans, planSummary } from '../planner/plan-store.ts';
import type { ServerSection } from '../section.ts';
import type { Sketch } from '../sketches/sketch-record.ts';
import { isListed, sketches, sketchRecord } from '../sketches/sketch.ts';
import { fitting, withoutSport } from './fitting.ts';
import { foundDrills } from './found-drills.ts';
import { sitePages } from './site-pages.ts';
import { sitePictures } from './site-pictures.ts';
import { videosAbout } from './videos-on-the-web.ts';

const limitOf = (request: ActionRequest) => numberField(request, 'limit') || 10;

/** Returns the sports in a request, such as "1001" or "1001,4278". */
const sportsOf = ({ fields }: ActionRequest): number[] =>
  (fields.get('scId') ?? '').split(',').map(Number);

const termOf = (request: ActionRequest): string =>
  withoutSport(
    request.fields.get('sq') ?? '',
    sportByCode(request, sportsOf(request)[0])?.PracticeSportName,
  );

const sketchTexts = ({ title, description, coachingPoints }: Sketch) => [
  title,
  description,
  coachingPoints,
];

function foundSketches(request: ActionRequest, isWanted: (sketch: Sketch) => boolean) {
  const [sport] = sportsOf(request);
  const ofSport = sketches(request.store)
    .filter((sketch) => sketch.sportCodeId === sport && isWanted(sketch))
    .sort((a, b) => b.modified - a.modified);
  return fitting(ofSport, termOf(request), sketchTexts).map((sketch) =>
    sketchRecord(request.store, sketch),
  );
}

const searchActions: Actions = {
  'drills/planner/gSearch.jsp': openJson(({ fields, origin, store }) => {
    const sport = sports(store).find(
      ({ PracticeSportName }) => PracticeSportName === fields.get('sportName'),
    );
    const term = withoutSport(fields.get('query') ?? '', sport?.PracticeSportName);
    const pages = sport ? sitePages(store, sport, term) : [];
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
      .map((drill) => toFeedRecord(store, drill));
  }),
  'drills/Threads/Search.do': openJson((request) => {
    const wanted = sportsOf(request);
    const ofSports = threads(request.store)
      .filter(({ sportCodeId }) => wanted.includes(sportCodeId))
      .sort((a, b) => b.question.posted - a.question.posted);
    return fitting(ofSports, termOf(request), ({ title, question }) => [
      `${title} ${cardTitle(title) ?? ''}`,
      question.message,
    ])
      .slice(0, limitOf(request))
      .map((thread) => threadRecord(request.store, thread));
  }),
  /** Finds all of the user's own drawings. */
  'drills/Sketch/Search.do': json((request) =>
    foundSketches(request, (sketch) => owns(request.person, sketch.authorId, sketch.userProfileId)),
  ),
  /** Staff also find drawings of poor quality, because they may have marked the wrong one. */
  'drills/Sketch/PublicSearch.do': openJson((request) =>
    foundSketches(request, (sketch) =>
      isStaff(request.person) ? !sketch.privateContent : isListed(sketch),
    ).slice(0, limitOf(request)),
  ),
  /** Finds all of the user's own plans, then public ones up to the limit. */
  'drills/SearchShopSessions.do': openJson((request) => {
    const { person, store } = request;
    const sport = sportByCode(request, sportsOf(request)[0]);
    const clipboards = clipboardsOf(person);
    const isOwn = (plan: PlanRecord) => owns(person, plan.ownerId, plan.userProfileId);
    const open = plans(store)
      .filter(
        (plan) =>
          plan['sportCodeId'] === sport?.SportCodeId &&
          !clipboards.includes(plan['sessionEntityId']) &&
          (plan['publishedSessionUrl'] || isOwn(plan)),
      )
      .sort((a, b) => b['modifiedMillis'] - a['modifiedMillis']);
    const found = fitting(open, termOf(request), ({ publicTitle, title, shortStory, purpose }) => [
      `${publicTitle ?? ''} ${title}`,
      shortStory,
      purpose,
    ]);
    const others = found.filter((plan) => !isOwn(plan)).slice(0, limitOf(request));
    return [...found.filter(isOwn), ...others].map(planSummary);
  }),
  /** Returns videos for every term that occurs in a drill. */
  'drills/YouTubeSearch.do': openJson((request) => {
    const videos = videosAbout(termOf(request), request.origin);
    const { term } = videos;
    const texts = (drill: SampleDrill) => [
      [drill.title, drill.category, drill.sport, drill.description, drill.coachingPoints].join(' '),
    ];
    return fitting(drills(request.store), term, texts).length ? videos.list : [];
  }),
};

export const searchSection: ServerSection = { actions: { ...searchActions, ...sitePictures } };
