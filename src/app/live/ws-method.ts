/** Methods that both products use. */
export const WsMethod = {
  recordAction: 'recordAction',
  getUserActions: 'getUserActions',
  sketchSaveExternalFilePath: 'sketchSaveExternalFilePath',
  lambdaResizeImages: 'lambdaResizeImages',
  transcodeComplete: 'transcodeComplete',
} as const;

/** Methods that only this app uses. */
export const AppWsMethod = {
  makeVideoLandscape: 'makeVideoLandscape',
  sessionSave: 'sessionSave',
} as const;
