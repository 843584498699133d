/*
 * Builds the sample plans: those of the library, private ones of two coaches, those in people's
 * folders and some varied ones. Apart from the varied ones, each starts as a full library plan
 * from `planRecord`, and later spreads replace what differs, so their order matters. Records
 * inside the plans take their ids from one shared counter, which `samplePlans` resets before it
 * builds anything. Dates are counted back from the current time.
 */
import { type Sport, sampleSports } from '../core/sample-sports.ts';
import { sampleDrills } from '../drills/samples/index.ts';
import type { SampleDrill } from '../drills/samples/sample-drill.ts';
import { curatedPlaces, filedPlans } from '../folders/filed-plans.ts';
import { publishedPlans, type PublishedPlan } from '../plans/sample-plans.ts';
import { starsOf } from '../plans/sample-ratings.ts';
import { serverDate } from '../server-date.ts';
import type { PlanRecord } from './plan-record.ts';
import { variedPlans } from './varied-plans.ts';

const DAY = 86_400_000;
/** Publishes the library's plans. */
const EDITOR = 4107;
const COLLEAGUE_CLIPBOARD = 100_160;

/** Last id given to a record inside a plan. The server's own ids start far above. */
let lastId = 0;
/**
 * Makes a record for any level of a plan, with its id stored under the given name. All kinds share
 * the counter, so a note and a column never get the same number. Fields in `more` come last and
 * win over the defaults.
 */
const record = (id: string, orderIndex: number, more: object): PlanRecord => ({
  [id]: ++lastId,
  orderIndex,
  deleted: false,
  modified: false,
  ...more,
});

/**
 * Makes one paragraph of each line and drops the dash of a list item: "- Pass" and "- Move" on two
 * lines become `<p>Pass</p><p>Move</p>`.
 */
const paragraphs = (text: string) =>
  text
    .split('\n')
    .filter((line) => line !== 'AUDIO DESCRIPTION ON')
    .map((line) => `<p>${line.replace(/^- /, '')}</p>`)
    .join('');

/**
 * Lays a drill out in two columns: its description together with the drill itself, and its
 * coaching points without one. The drill is referred to by its variant id only. A number before
 * the title is cut off, so "012 Passing" is shown as "Passing".
 */
function drillRow(drill: SampleDrill, minutes: number, index: number): PlanRecord {
  const entry = record('sessionPracticeId', 0, {
    title: '',
    practiceVariant: { practiceVariantId: drill.practiceVariantId },
    adjustment: '',
  });
  const note = (notes: string, sessionPractices: PlanRecord[]) =>
    record('practiceNoteId', 0, {
      heading: '',
      notes: paragraphs(notes),
      sessionPractices,
      sessionPracticeCount: sessionPractices.length,
    });
  const column = (at: number, notes: PlanRecord) =>
    record('practiceColumnId', at, { heading: '', notes: [notes] });
  return record('sectionPracticeId', index, {
    title: drill.title.replace(/^\d{3} /, ''),
    duration: String(minutes),
    columns: [
      column(0, note(drill.description, [entry])),
      column(1, note(drill.coachingPoints, [])),
    ],
  });
}

/**
 * Returns the description of a library plan. A comment in it tells the older website that the plan
 * is only a PDF.
 */
function longStory({ document, drills, goals, story }: PublishedPlan, minutes: number): string {
  const parts = drills
    .map(([title, each]) => `<li>${title.replace(/^\d{3} /, '')}, ${each} minutes</li>`)
    .join('');
  return (
    `<p>${story}</p><p><strong>By the end:</strong> ${goals}</p>` +
    `<p><strong>${minutes} minutes:</strong></p><ol>${parts}</ol>` +
    (document ? '<!-- PDFONLY -->' : '')
  );
}

function planRecord(
  sport: Sport,
  library: SampleDrill[],
  plan: PublishedPlan,
  index: number,
): PlanRecord {
  const { SportCodeId: sportCodeId, DrillsDirectory: folder } = sport;
  const { title, story, goals, drills: parts } = plan;
  // Sport 3 with index 50 gives 350. The index must stay below 100, or the id would run into those
  // of the next sport code.
  const sessionEntityId = sportCodeId * 100 + index;
  // Plans are spaced a week apart: index 0 was published one day ago and index 2 fifteen days ago.
  const published = Date.now() - (index * 7 + 1) * DAY;
  const name = title.toLowerCase().replace(/[^a-z0-9]+/g, '-');
  const minutes = parts.reduce((sum, [, each]) => sum + each, 0);
  const rows = parts.map(([wanted, each], at) => {
    const drill = library.find((one) => one.title === wanted);
    // Titles must match exactly, including a leading number. A plan with a misspelt drill stops
    // the build instead of losing a part and its minutes.
    if (!drill) throw new Error(`There is no drill ${wanted} for ${title}.`);
    return drillRow(drill, each, at);
  });
  // Without any stars, the average below divides by one and gives 0 instead of NaN.
  const stars = starsOf(index);
  const headerFields = [`${minutes} minutes`, '12 to 16'].map((value, orderIndex) =>
    record('id', orderIndex, { value, title: '' }),
  );
  return {
    sessionEntityId,
    sportCodeId,
    ownerId: EDITOR,
    authorId: EDITOR,
    title: `${title}, ${minutes} min`,
    publicTitle: title,
    purpose: goals,
    shortStory: `<p>${story}</p>`,
    longStory: longStory(plan, minutes),
    template: 'standardKVLandscape',
    sessionType: 2010,
    pricingTier: 0,
    openToPublic: true,
    isPublished: 'PUBLISHED',
    publishId: `p${sessionEntityId}`,
    publishedDate: serverDate(published),
    madeDate: serverDate(published - DAY),
    modifiedMillis: published,
    publishedSessionUrl: `/drills/${folder}/sessionPlans/${name}-${sessionEntityId}.jsp`,
    directory: `sessionPlans/${sessionEntityId}`,
    pdfUrl: plan.document ? `/upload/users/${EDITOR}/library/${plan.document}.pdf` : '',
    rating: stars.reduce((sum, each) => sum + each, 0) / (stars.length || 1),
    ratingCount: stars.length,
    headerFields,
    sections: [record('sessionSectionId', 0, { title: '', practices: rows })],
    sessionPractices: [],
    editors: [],
    viewers: [],
  };
}

/** Returns the fields that make a plan private. */
const own = (ownerId: number) => ({
  ownerId,
  authorId: ownerId,
  sessionFolderId: ownerId + 100_000,
  pricingTier: -1,
  openToPublic: false,
  isPublished: 'UNCHECKED',
  publishId: '',
  publishedDate: '',
  publishedSessionUrl: '',
  publicTitle: '',
  shortStory: '',
  longStory: '',
  pdfUrl: '',
  rating: 0,
  ratingCount: 0,
});

/** Returns private plans of two coaches, and a clipboard with three drills. */
function privatePlans(hockey: Sport, drills: SampleDrill[]): PlanRecord[] {
  const COACH = 4101;
  const COLLEAGUE = 4102;
  const hours = [5, 50, 200];
  // Indexes from 50 keep these ids apart from those of the library's hockey plans, as long as
  // there are no more than 50 of those. `own` has to follow `planRecord` to replace its public
  // fields. The first two plans belong to the coach, and the third to the colleague, with the
  // coach as an editor.
  const plans = publishedPlans['Hockey'].slice(0, 3).map((plan, index) => ({
    ...planRecord(hockey, drills, plan, 50 + index),
    ...own(index < 2 ? COACH : COLLEAGUE),
    title: ['Monday: U12 girls', 'Before the cup match', 'Pre-season, week one'][index],
    editors: index === 2 ? [COACH] : [],
    // The people in the plan's conversations.
    viewers: index === 0 ? [COLLEAGUE, 4111, 4112, 4113, 4114] : [],
    modifiedMillis: Date.now() - hours[index] * 3_600_000,
  }));
  // The empty template and the empty sections are what make this a clipboard: `readPlan` then
  // returns its loose drills separately.
  const clipboard = {
    ...planRecord(hockey, drills, publishedPlans['Hockey'][0], 60),
    ...own(COLLEAGUE),
    sessionEntityId: COLLEAGUE_CLIPBOARD,
    title: 'Clipboard 14/12',
    template: '',
    sessionType: 1,
    headerFields: [],
    sections: [],
    sessionPractices: drills
      .slice(0, 3)
      .map(({ practiceVariantId }, at) =>
        record('sessionPracticeId', at, { title: '', practiceVariant: { practiceVariantId } }),
      ),
  };
  return [...plans, clipboard];
}

/** Returns the plans in people's folders. */
function plansInFolders(drills: SampleDrill[]): PlanRecord[] {
  // Content is reused in turn when there are more filed plans than published ones: with three
  // published plans, index 3 takes the first again.
  return filedPlans.map((filed, index) => {
    const { daysAgo, hasNoSport, isOld, ownerId, sessionEntityId, sessionFolderId, title } = filed;
    const sport = sampleSports().find(({ PracticeSportName }) => PracticeSportName === filed.sport);
    const list = publishedPlans[filed.sport];
    if (!sport || !list) throw new Error(`There are no plans for ${filed.sport}.`);
    const modifiedMillis = Date.now() - daysAgo * DAY;
    // `planRecord` gets index 0 for all of these, so the id and the directory derived from it must
    // be replaced, or plans of one sport would share them.
    return {
      ...planRecord(sport, drills, list[index % list.length], 0),
      ...own(ownerId),
      sessionEntityId,
      sessionFolderId,
      title,
      publicTitle: title,
      directory: `sessionPlans/${sessionEntityId}`,
      modifiedMillis,
      ...(isOld && { modifiedTime: serverDate(modifiedMillis) }),
      ...(hasNoSport && { sportCodeId: 0 }),
    };
  });
}

export function samplePlans(): PlanRecord[] {
  // Starting over gives the records the same ids on each call, provided that the plans are built
  // in the same order.
  lastId = 0;
  const drills = sampleDrills();
  // The first sport has to be hockey, because `privatePlans` combines it with the published hockey
  // plans.
  const [hockey] = sampleSports();
  const library = libraryPlans(drills);
  const drillIds = drills
    .filter(({ sport }) => sport === 'Hockey')
    .map(({ practiceVariantId }) => practiceVariantId);
  return [
    ...library,
    ...privatePlans(hockey, drills),
    ...plansInFolders(drills),
    ...variedPlans(record, drillIds),
  ];
}

function libraryPlans(drills: SampleDrill[]): PlanRecord[] {
  return Object.entries(publishedPlans).flatMap(([name, list]) => {
    const sport = sampleSports().find(({ PracticeSportName }) => PracticeSportName === name);
    if (!sport) throw new Error(`The sport ${name} is not in the list.`);
    // A plan without a curated place goes into folder 4107 + 100,000 = 104,107, numbered by the
    // same rule as in `own`.
    return list.map((plan, index) => ({
      ...planRecord(sport, drills, plan, index),
      sessionFolderId: curatedPlaces[name]?.[index] ?? EDITOR + 100_000,
    }));
  });
}
