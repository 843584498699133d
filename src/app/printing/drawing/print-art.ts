import type { Settings } from '../../core/settings';

/** The pictures and icons of a printed plan. */
export interface PrintArt {
  /** Pictures by their address, without those that failed to load. */
  pictures: ReadonlyMap<string, Uint8Array>;
  /** The logo and the notes' icons as SVG, by their path. */
  drawings: ReadonlyMap<string, string>;
  /** Address of the icon of the coach's group. */
  groupIcon?: string;
  hosts: Pick<Settings, 'mainServer' | 'chatProduct'>;
}
