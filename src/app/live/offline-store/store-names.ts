/** The names under which collections are stored. */
export const LokiCollection = {
  CONTACTS: 'contacts',
  CLUB_MEDIA_UPLOADS: 'clubMediaUploads',
  POST_UPLOADS: 'postUploads',
  CONTACT_LABELS: 'contactLabels',
  USER: 'user',
  CLUBS: 'clubs',
  profile: 'profile',
  CONVERSATIONS: 'conversations',
  SYNC_LOGS: 'syncLogs',
  EVENT_FIXTURES: 'eventFixtures',
  NOTIFICATIONS: 'notifications',
  NEWSFEED: 'newsfeed',
  CLUB_ROLES: 'clubRoles',
  COMPETITIONS: 'competitions',
  STORED_FILES: 'storedFiles',
  USER_ACTIONS: 'userActions',
  FITNESS_DATA: 'fitnessData',
  PERSISTED_WEB_SOCKETS: 'persistedWs',
} as const;

/** Fields that identify a row. */
export const LokiIdField = {
  userAccountId: 'userAccountId',
  clubMediaId: 'clubMediaId',
  contactLabelId: 'contactLabelId',
  conversationId: 'conversationId',
  conversationMessageId: 'conversationMessageId',
  eventFixtureId: 'eventFixtureId',
  notificationId: 'notificationId',
  interactionNotificationId: 'interactionNotificationId',
  newsfeedPostId: 'newsfeedPostId',
  competitionId: 'competitionId',
  clubRoleId: 'clubRoleId',
  timeStamp: 'timeStamp',
  NAME: 'name',
  fitnessDataId: 'fitnessDataId',
  UUID: 'uuid',
} as const;

/**
 * The union of the values, not of the keys: 'persistedWs' is a CollectionName and
 * 'PERSISTED_WEB_SOCKETS' is not. The const assertion above keeps the values literal; without it,
 * this type would widen to string and a mistyped name would compile.
 */
export type CollectionName = (typeof LokiCollection)[keyof typeof LokiCollection];
/**
 * Built the same way, so LokiIdField.NAME contributes 'name', and an entry added to the object
 * extends this type without a change here.
 */
export type IdField = (typeof LokiIdField)[keyof typeof LokiIdField];
