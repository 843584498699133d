import type { SessionFolder } from './session-folder';

const RUGBY = 1009;

/** Rugby alone has webinars. */
export const webinarFolder = (sportCodeId: number | undefined): SessionFolder | undefined =>
  sportCodeId === RUGBY
    ? { folderName: 'Webinars', sessionFolderId: 14_045_818, bespokeClass: 'webinars' }
    : undefined;
