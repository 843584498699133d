import { type ActionRequest, type Actions, numberField, openJson, Reply } from '../action.ts';
import type { PrebuiltFiles } from '../core/prebuilt.ts';
import { sports } from '../core/sports.ts';
import { drawingCategories } from '../drills/library.ts';
import { readServerDate } from '../server-date.ts';
import type { Sketch } from '../sketches/sketch-record.ts';
import { isListed, publishIdOf, sketches, sketchRecord } from '../sketches/sketch.ts';
import type { Store } from '../store.ts';

/** Number of drawings in one reply. */
const PAGE = 20;

interface Listing {
  sport: number;
  category?: number;
}

/** Returns the public drawings, newest first. */
function listed(store: Store, { sport, category }: Listing): Sketch[] {
  return sketches(store)
    .filter((sketch) => isListed(sketch) && sketch.sportCodeId === sport)
    .filter((sketch) => !category || sketch.sportCategoryId === category)
    .sort((one, other) => other.modified - one.modified);
}

/** Returns the categories of each sport with the ids under which drawings are filed. */
function categoryCounts(store: Store): object[] {
  return [
    {
      languageCode: 'en',
      sports: sports(store).map((sport) => ({
        sportCodeId: sport.SportCodeId,
        categories: drawingCategories(store, sport),
      })),
    },
  ];
}

function livePage(request: ActionRequest): object[] {
  const { fields, store } = request;
  const before = readServerDate(fields.get('before') ?? '');
  const sport = numberField(request, 'scId[0]');
  const category = numberField(request, 'sportCatId');
  return listed(store, { sport, category })
    .filter(({ modified }) => !before || modified < before)
    .slice(0, numberField(request, 'limit') || PAGE)
    .map((sketch) => sketchRecord(store, sketch));
}

/**
 * Answers a shared link. The app requests the drawing itself; a browser is redirected to its page.
 */
function openShared({ fields, store }: ActionRequest): unknown {
  const id = fields.get('id') ?? '';
  const sketch = sketches(store).find((one) => publishIdOf(one) === id);
  const shared = sketch && isListed(sketch) ? sketch : undefined;
  if (fields.get('fw') === 'js') return shared ? sketchRecord(store, shared) : null;
  const sport = sports(store).find(({ SportCodeId }) => SportCodeId === shared?.sportCodeId);
  // The app then says that the drawing is gone.
  const path = `${sport?.DrillsDirectory ?? 'x'}/${encodeURIComponent(id)}`;
  return new Reply('', 302, { location: `/kv/app/community/${path}` });
}

export const communityActions: Actions = {
  'drills/PublicCustomPracticeCounts.do': openJson(({ store }) => categoryCounts(store)),
  'drills/Sketches/FindPublic.do': openJson(livePage),
  'drills/OCB.do': openJson(openShared),
};

const FILE = /^media_(\d+)(?:_category_(\d+))?(?:_offset(\d+))?\.html$/;

/** Prebuilt pages of Community. They are made on request, so that new drawings appear at once. */
export const communityFiles: PrebuiltFiles = {
  'cachedMedia/*': ({ store }, [name]) => {
    const [, sport, category, offset = 0] = FILE.exec(name) ?? [];
    if (!sport) return undefined;
    const first = Number(offset) * PAGE;
    const page = listed(store, { sport: Number(sport), category: Number(category) || undefined });
    return {
      cachedTimestamp: Date.now(),
      sketches: page.slice(first, first + PAGE).map((sketch) => sketchRecord(store, sketch)),
    };
  },
};
