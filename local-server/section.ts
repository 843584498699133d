import type { Actions } from './action.ts';
import type { PrebuiltFiles } from './core/prebuilt.ts';
import type { LiveMethods } from './live.ts';

/** What a section's folder contributes to the server. */
export interface ServerSection {
  /** Server actions by path. */
  actions?: Actions;
  /** Methods of the live connection. */
  live?: LiveMethods;
  /** Prebuilt files of the main server, by path. */
  prebuilt?: PrebuiltFiles;
}
