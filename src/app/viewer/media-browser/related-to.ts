/** What the items of the media browser belong to. */
export interface RelatedTo {
  type: 'answer' | 'folder' | 'notification' | 'profile';
  /** The thread whose attachments are shown. */
  answer?: { title?: string };
  folder?: {
    folderName: string;
    /** Markup. */
    description?: string;
    /** Path of the folder's picture on the main server. */
    icon?: string;
    /** The theme of a specially designed folder. */
    bespokeClass?: string;
  };
  profile?: RelatedProfile;
  /** The second line for a notification or profile. */
  subHeading?: string;
}

export interface RelatedProfile {
  fullName?: string;
  [field: string]: unknown;
}
