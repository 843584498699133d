/*
 * Reads the stored plans and shapes the public ones for lists, and draws up the page from which a
 * plan's picture is made. The list functions go through the plans in the store on each call,
 * filter them and turn each match into a summary that shows the public title. A second group of
 * helpers walks the nested plan record from sections down to the drills in notes. Both the search
 * by drill and the picture page rely on that walk, so a change to the record's nesting has to be
 * made there. Nothing is cached or written here.
 */
import { drillById } from '../drills/library.ts';
import type { MediaSource } from '../pictures/media.ts';
import type { PlanPage } from '../pictures/plan-picture.ts';
import type { PlanRecord } from '../planner/plan-record.ts';
import { plans, planSummary } from '../planner/plan-store.ts';
import type { Store } from '../store.ts';

/**
 * The title must come after the spread, because the later key wins over a sessionTitle from
 * planSummary. An empty public title counts as missing: with publicTitle '' and title 'Tuesday',
 * the list shows 'Tuesday'. The result is a new object, so the override doesn't touch the stored
 * plan.
 */
const summary = (plan: PlanRecord): PlanRecord => ({
  ...planSummary(plan),
  sessionTitle: plan['publicTitle'] || plan['title'],
});

/** Returns the public plans of a sport, newest first. */
export function publishedOf(store: Store, sportCodeId: number): PlanRecord[] {
  // An empty publishedSessionUrl keeps a plan out of the list, just like a missing one. filter
  // makes a new array, so the in-place sort can't reorder the store's own. Sorting comes before
  // the mapping and therefore doesn't depend on which fields planSummary keeps.
  return plans(store)
    .filter((plan) => plan['sportCodeId'] === sportCodeId && plan['publishedSessionUrl'])
    .sort((a, b) => b['modifiedMillis'] - a['modifiedMillis'])
    .map(summary);
}

/** Number of plans in both weekly lists of a sport together. */
const WEEKLY = 8;

/** Returns a sport's weekly lists. Each begins with a heading, as on the main server. */
export function weekOf(store: Store, sportCodeId: number): object {
  // The list is already sorted, so the cut keeps the eight most recently changed plans. A sport
  // with fewer simply gives a shorter list.
  const list = publishedOf(store, sportCodeId).slice(0, WEEKLY);
  // Rounding up gives the odd plan to the first list: five plans are split into three and two, and
  // a single plan leaves the second list with its heading alone.
  const half = Math.ceil(list.length / 2);
  // Spreading undefined adds nothing, so a sport without public plans gets two lists with only a
  // heading and no freeSession key at all. Otherwise the newest plan is the free one, and it also
  // stays in the first list.
  return {
    sportCodeId,
    data: {
      sessionsOfWeek: [{ type: 'heading' }, ...list.slice(0, half)],
      recentSessionsOfWeek: [{ type: 'heading' }, ...list.slice(half)],
      ...(list[0] && { freeSession: { sessionEntityId: list[0]['sessionEntityId'] } }),
    },
  };
}

/** Returns the public plans that contain a drill. */
export function plansWith(store: Store, practiceVariantId: number): PlanRecord[] {
  // An entry without a practiceVariant yields undefined and so never equals the number asked for.
  // The search stops at the first match, and a plan that uses the drill twice is still listed
  // once.
  const hasDrill = (plan: PlanRecord) =>
    entriesOf(plan).some(
      ({ practiceVariant }) => practiceVariant?.practiceVariantId === practiceVariantId,
    );
  // The address is tested first, so the nested record of an unpublished plan isn't searched.
  // Unlike publishedOf, this keeps the order of the store.
  return plans(store)
    .filter((plan) => plan['publishedSessionUrl'] && hasDrill(plan))
    .map(summary);
}

/**
 * Joins the rows of all sections into one list, in the order of the sections: two sections with
 * two and three practices give five rows. Missing sections or practices count as empty, so callers
 * always get an array.
 */
const rowsOf = (plan: PlanRecord): PlanRecord[] =>
  (plan['sections'] ?? []).flatMap((section: PlanRecord) => section['practices'] ?? []);
/**
 * Collects a row's notes column by column, so the first element comes from the first column that
 * has a note. firstPage depends on this order.
 */
const notesOf = (row: PlanRecord): PlanRecord[] =>
  (row['columns'] ?? []).flatMap((column: PlanRecord) => column['notes'] ?? []);
/**
 * Goes from rows to notes to the drills attached to them, and keeps repeated drills. Drills that
 * hang directly on the plan, as on a clipboard, are not included; firstPage reads those
 * separately.
 */
const entriesOf = (plan: PlanRecord): PlanRecord[] =>
  rowsOf(plan)
    .flatMap(notesOf)
    .flatMap((note) => note['sessionPractices'] ?? []);

/**
 * Builds the content of the page from the plan's rows, or from its directly attached drills when
 * it has no rows. The store is needed to look up the diagrams, because the entries are matched to
 * library drills by id.
 */
function firstPage(store: Store, plan: PlanRecord): PlanPage {
  // Accepts undefined because a row may have no note, or a note without a drill. If the lookup
  // finds no drill, the diagram is undefined and the row is kept without one.
  const diagramOf = (entry: PlanRecord | undefined) =>
    drillById(store, entry?.['practiceVariant']?.practiceVariantId)?.diagram;
  // Each plan row becomes one row on the page, even when it is empty. Only its first note and that
  // note's first drill are used; further notes and drills don't appear.
  const rows = rowsOf(plan).map((row) => {
    // On a row without notes this is undefined, which is why the reads of note below use optional
    // chaining.
    const [note] = notesOf(row);
    // A duration of '20' becomes 20, while '', '0' and text that isn't a number all become
    // undefined instead of 0 or NaN. Each tag in the note is replaced by a space and not just
    // removed, so that 'one<br>two' becomes 'one two' and the words don't run together. A lone
    // '<', as in '3 < 4', stays because the pattern needs a closing bracket.
    return {
      title: row['title'],
      minutes: Number(row['duration']) || undefined,
      text: String(note?.['notes'] ?? '').replace(/<[^<>]+>/g, ' '),
      diagram: diagramOf(note?.['sessionPractices']?.[0]),
    };
  });
  // A clipboard has drills but no rows.
  const picked = ((plan['sessionPractices'] ?? []) as PlanRecord[]).map((entry) => ({
    title: entry['title'] ?? '',
    diagram: diagramOf(entry),
  }));
  // Any template whose name contains "landscape", in upper or lower case, gives a landscape page,
  // and so does a plan without rows. A plan with rows and no template stays upright. The attached
  // drills are used only when there isn't a single row, so the two kinds are never mixed.
  return {
    title: plan['publicTitle'] || plan['title'],
    about: plan['purpose'],
    landscape: /landscape/i.test(plan['template']) || !rows.length,
    rows: rows.length ? rows : picked,
  };
}

/** Finds the first pages of plans by the plan's folder. */
export const planPictures: MediaSource = (store) => ({
  // The folder is compared as a whole string with the plan's directory, leading slash included.
  // createThumbnails gives a plan a new directory with each picture, so a folder from before that
  // no longer finds the plan here.
  itemByFolder: (folder) => {
    // The check for a non-empty directory keeps a plan that has none from matching an empty or
    // undefined folder.
    const plan = plans(store).find(({ directory }) => directory && directory === folder);
    // The page is built only for a plan that was found; otherwise the result is undefined.
    return plan && firstPage(store, plan);
  },
});
