import { type Actions, openJson } from '../action.ts';
import { drillsIn, toFeedRecord } from '../drills/library.ts';
import { personById, SAMPLE_PASSWORD } from '../samples/accounts.ts';
import type { Store } from '../store.ts';

const COACH = 'coach@kestrova.test';
const COLLEAGUE = 4102;

/** Returns two drills as the feed sends them: JSON records separated by commas. */
function sampleFeed(store: Store): string {
  const drills = drillsIn(store, 'Hockey', 'passing-and-receiving').slice(0, 2);
  const records = drills.map((drill) => ({
    rankingScore: 1,
    latestInteractionTime: Date.now(),
    contentId: drill.practiceVariantId,
    contentType: 'DRILL',
    sportCodeId: 1001,
    content: toFeedRecord(store, drill),
  }));
  return records.map((record) => JSON.stringify(record)).join(',');
}

/** Sample data for the app's developer pages. */
export const developerActions: Actions = {
  'developer.json': openJson(({ origin, store }) => {
    return {
      userName: COACH,
      testAccount: { userName: COACH, password: SAMPLE_PASSWORD, name: 'Robin' },
      drawing: 600_001,
      plan: 100_150,
      sharedAddress: `${origin}/outside/Corvane`,
      category: { catTitle: "Tobren's Category", catFolder: 'dribbling' },
      sampleFeed: sampleFeed(store),
      sampleUser: personById(store, COLLEAGUE),
    };
  }),
};
