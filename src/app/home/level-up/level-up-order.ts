import type { LevelUpTask } from '../../engagement/level-up-tasks';

/** Length of the progress ring, whose radius is 20. */
export const CIRCLE = 2 * Math.PI * 20;

/** Returns unfinished tasks before finished ones, otherwise in the same order. */
export const openFirst = (tasks: readonly LevelUpTask[]): LevelUpTask[] => [
  ...tasks.filter(({ hasDone }) => !hasDone),
  ...tasks.filter(({ hasDone }) => hasDone),
];

export const doneCount = (tasks: readonly LevelUpTask[]): number =>
  tasks.filter(({ hasDone }) => hasDone).length;

/** Returns the share of finished tasks in per cent. */
export const doneShare = (tasks: readonly LevelUpTask[]): number =>
  Math.round((doneCount(tasks) / tasks.length) * 100);
