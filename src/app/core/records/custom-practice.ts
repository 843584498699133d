/**
 * An item that a user made: a drawing, an animation, an uploaded picture or video, a video link.
 */
export class CustomPracticeBean {
  activityBreakdownId = -1;
  authorId = -1;
  customPracticeId = -1;
  demo = false;
  editCustomPracticeIndex = -1;
  flaggedAdvertisementMilliseconds = -1;
  flaggedInappropriateMilliseconds = -1;
  hasYouTubeVideo = false;
  height = -1;
  poorQuality = false;
  privateContent = false;
  publicUsed = -1;
  publicViewed = -1;
  publishedFileKey = '';
  sessionFolderId = -1;
  sportCodeId = -1;
  rating = -1;
  ratingCount = -1;
  sportCategoryId = -1;
  width = -1;
  userProfileId = -1;
  videoAudio = false;
  videoDuration = -1;
  videoThumbnailCount = -1;

  title?: string;
  /** Rich texts. */
  description?: string;
  coachingPoints?: string;
  customType?: CustomType;
  /** Path of the item's picture. */
  imageSource?: string;
  /** JSON text; a video of the video site holds its id under "youtube". */
  externalId?: string;
  fileName?: string;
  externalFilePath?: string;
  mimeType?: string;
  svgSource?: string;
  videoSource?: string;
  /** The server's time of the last change, used to refresh cached pictures. */
  modified?: number | string;
}

export type CustomType = 'CHLK' | 'ANIM' | 'AWSU' | 'UVID' | 'CUST' | 'youtubePreview';
