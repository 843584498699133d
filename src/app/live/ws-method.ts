/** Methods of the live connection that both products know, as far as this app names them. */
export const WsMethod = {
  recordAction: 'recordAction',
  getUserActions: 'getUserActions',
  sketchSaveExternalFilePath: 'sketchSaveExternalFilePath',
  lambdaResizeImages: 'lambdaResizeImages',
  transcodeComplete: 'transcodeComplete',
} as const;

/** The methods that this app alone uses. */
export const AppWsMethod = {
  makeVideoLandscape: 'makeVideoLandscape',
  sessionSave: 'sessionSave',
} as const;
