import type { Actions } from './action.ts';
import type { PrebuiltFiles } from './core/prebuilt.ts';
import type { LiveMethods } from './live.ts';

/** What one section's folder brings to the server. */
export interface ServerSection {
  /** Server actions by their path. */
  actions?: Actions;
  /** Methods of the live connection. */
  live?: LiveMethods;
  /** Files that the main server builds ahead, by their path. */
  prebuilt?: PrebuiltFiles;
}
