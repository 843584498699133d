/*
 * Holds the texts, icons and choices of the menu in `AnswerAttachmentModalComponent`. The menu
 * shows the entries in the order of these lists and returns the `choice` of the tapped one.
 * `CreateService` turns each `CreateChoice` into an action.
 */
import type { IconName } from '../ui/icon/icon-name';

/**
 * A new value also needs a case in `CreateService.begin`.
 */
export type CreateChoice = 'plan' | 'chalkboard' | 'animator' | 'upload' | 'video';

/** Where an attachment can come from. */
export type AttachmentSource = 'library' | 'device' | 'folders';

export interface MenuEntry {
  /**
   * What the menu closes with.
   */
  choice: CreateChoice | AttachmentSource;
  icon: IconName;
  heading: string;
  line: string;
}

/** Only in the menu of narrow windows, because wide ones have a separate button for plans. */
export const PLAN: MenuEntry = {
  choice: 'plan',
  icon: 'fas-plans',
  heading: 'Session Plan',
  line: 'Put drills, times and notes together for your next session',
};

/**
 * The menu removes the entry with the choice "animator" where animations aren't offered. Images
 * and videos share one upload dialog, hence the same choice twice.
 */
export const CREATIONS: MenuEntry[] = [
  {
    choice: 'chalkboard',
    icon: 'fas-chalkboard',
    heading: 'Chalkboard',
    line: 'Get your drill ideas down virtually with arrows, players and equipment',
  },
  {
    choice: 'animator',
    icon: 'fas-play',
    heading: 'Animator',
    line: 'Bring your drills to life by animating your ideas in real time',
  },
  {
    choice: 'upload',
    icon: 'far-photo-video',
    heading: 'Upload Image',
    line: 'Add an image to your folders to supplement your planning',
  },
  {
    choice: 'video',
    icon: 'fab-youtube',
    heading: 'Insert YouTube',
    line: 'Upload a video from YouTube to your folders to use in your plans',
  },
  {
    choice: 'upload',
    icon: 'fas-video-plus',
    heading: 'Upload Video',
    line: 'Add your own video to your folders to include in your plans',
  },
];

/**
 * Shown instead of the creations when the menu is opened without `createMenu`.
 */
export const SOURCES: MenuEntry[] = [
  {
    choice: 'library',
    icon: 'fas-whistle',
    heading: 'Browse',
    line: 'Add one of 1000’s of drills from the Kestrova library',
  },
  {
    choice: 'device',
    icon: 'far-photo-video',
    heading: 'Upload',
    line: 'Upload a photo, video or file from your device',
  },
  {
    choice: 'folders',
    icon: 'fas-folder',
    heading: 'Folders',
    line: 'Add a file from your Kestrova folders',
  },
];
