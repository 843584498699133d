/** What happens to a cropped picture. */
export type CropKind =
  /** Uploaded as it is; the caller gets the new picture's address. */
  | { upload: string; idField: string; dataField: string }
  /** Returned to the caller. */
  | { gives: 'imageData' | 'canvas' }
  /** Uploaded to a web site, in an exact size and compressed. */
  | { site: 'cover' | 'logo' };

const kinds: Record<string, CropKind> = {
  profile: {
    upload: 'corvane/UserProfile/S3SetProfileImage.do',
    idField: 'userAccountId',
    dataField: 'imageDataString',
  },
  chat: {
    upload: 'corvane/Conversation/UpdateConversationImage.do',
    idField: 'conversationId',
    dataField: 'imageData',
  },
  event: {
    upload: 'corvane/EventFixture/UpdateImage.do',
    idField: 'eventFixtureId',
    dataField: 'imageData',
  },
  logo: { gives: 'canvas' },
  csiteCoverImage: { site: 'cover' },
  csiteSponsorLogo: { site: 'logo' },
};

export function cropKind(whose: string): CropKind {
  return kinds[whose] ?? { gives: 'imageData' };
}
