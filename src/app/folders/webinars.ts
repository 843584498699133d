import type { SessionFolder } from './session-folder';

const RUGBY = 1009;

/** Returns the folder with the sport's webinars. Only rugby has one. */
export const webinarFolder = (sportCodeId: number | undefined): SessionFolder | undefined =>
  sportCodeId === RUGBY
    ? { folderName: 'Webinars', sessionFolderId: 14_045_818, bespokeClass: 'webinars' }
    : undefined;
