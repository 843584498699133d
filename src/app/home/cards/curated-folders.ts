/*
 * Finds the ready-made folder for a kind of card and a sport: webinars come from their own
 * function, the other kinds from a fixed table.
 */
import type { SessionFolder } from '../../folders/session-folder';
import { webinarFolder } from '../../folders/webinars';

export type CuratedKind = 'preseason' | 'webinars' | 'masterclass';

/**
 * A sport without an entry gives undefined, which hides its card: 1011 has a pre-season folder but
 * no masterclass.
 */
const FOLDERS: Record<Exclude<CuratedKind, 'webinars'>, Record<number, SessionFolder>> = {
  preseason: Object.fromEntries(
    [
      [1011, 13_217_160],
      [1001, 13_219_816],
      [1009, 13_219_814],
    ].map(([sport, sessionFolderId]) => [
      sport,
      { folderName: 'Pre-season 2023', sessionFolderId, bespokeClass: 'preseason' },
    ]),
  ),
  masterclass: {
    1001: {
      folderName: 'Hockey Masterclass',
      sessionFolderId: 10_105_322,
      bespokeClass: 'masterclass',
      description: 'Core Skills Masterclass',
    },
  },
};

/** Returns the folder that Kestrova has made for a sport, if any. */
export const curatedFolder = (kind: CuratedKind, sportCodeId: number): SessionFolder | undefined =>
  kind === 'webinars' ? webinarFolder(sportCodeId) : FOLDERS[kind][sportCodeId];
