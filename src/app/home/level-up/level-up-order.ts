import type { LevelUpTask } from '../../engagement/level-up-tasks';

/** The length of the ring, whose radius is 20. */
export const CIRCLE = 2 * Math.PI * 20;

/** What is still to do comes first; either kind keeps its order. */
export const openFirst = (tasks: readonly LevelUpTask[]): LevelUpTask[] => [
  ...tasks.filter(({ hasDone }) => !hasDone),
  ...tasks.filter(({ hasDone }) => hasDone),
];

export const doneCount = (tasks: readonly LevelUpTask[]): number =>
  tasks.filter(({ hasDone }) => hasDone).length;

/** In whole percent. */
export const doneShare = (tasks: readonly LevelUpTask[]): number =>
  Math.round((doneCount(tasks) / tasks.length) * 100);
