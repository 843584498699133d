import { sampleDrills } from './index.ts';

/** A user viewed a drill. */
export interface DrillView {
  userAccountId: number;
  /** The pupil in a class's account. */
  userProfileId?: number;
  practiceVariantId: number;
  /** Epoch ms. */
  at: number;
}

/** Recently viewed drills by account, oldest first. */
const seen: Record<number, string[]> = {
  4101: [
    'Slalom with the Ball',
    'Hands over the Ball',
    'Around the Clock',
    'Feeding round the Circle',
    'Find the Third Player',
    'Clear and Reset',
    'Two Against One Recovery',
    'The Y',
    'Wide, Cross, Three Runs',
    'Catch, Turn and Shoot',
    'Four-Corner Push Passing',
    'Slip Left',
    'Over the Press',
    'Left, Right, Gone',
    'Lead and Lay Off',
    'Give and Go into the Circle',
  ],
  4102: ['Rebound Alley', 'Gates Race', 'Split the Centre Pass'],
};

export function sampleViews(): DrillView[] {
  const drills = sampleDrills();
  return Object.entries(seen).flatMap(([person, titles]) =>
    titles.map((title, index) => {
      const drill = drills.find((one) => one.title === title);
      if (!drill) throw new Error(`There is no drill ${title}.`);
      const hoursAgo = 5 * (titles.length - index);
      return {
        userAccountId: Number(person),
        practiceVariantId: drill.practiceVariantId,
        at: Date.now() - hoursAgo * 3_600_000,
      };
    }),
  );
}
