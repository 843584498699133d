/** A message between the animation editor and the app, sent as JSON text. */
export interface AnimatorMessage {
  /**
   * The editor sends "open", "save", "closeAndUpdate" and "close". The app answers with
   * "open-complete" and "save-complete".
   */
  action?: string;
  /** The animation's id. A new animation has no positive number here. */
  animatorId?: number;
  uaId?: number;
  folderId?: number;
  privateContent?: boolean;
  sportId?: number;
  title?: string;
  /** The animation in the editor's own format. */
  data?: string;
  width?: number;
  height?: number;
  /** A picture as Base64. */
  imageData?: string;
  svgData?: string;
  /** Set if the server refused the request. */
  errorCode?: string | number;
  errorMessage?: string;
}

/** Decodes the editor's old way to escape texts: "%E9", "%u20AC". */
export function decodeEscaped(text: string): string {
  return text.replace(/%u([\da-f]{4})|%([\da-f]{2})/gi, (_, unit, byte) =>
    String.fromCharCode(parseInt(unit ?? byte, 16)),
  );
}

export function readMessage(data: unknown): AnimatorMessage | undefined {
  let message: AnimatorMessage | null;
  try {
    message = typeof data === 'string' ? JSON.parse(data) : (data as AnimatorMessage);
  } catch {
    return undefined;
  }
  if (!message || typeof message !== 'object') return undefined;
  const { imageData, data: document } = message;
  const [, picture] = imageData?.split('base64,') ?? [];
  return {
    ...message,
    ...(imageData && { imageData: picture ?? imageData }),
    ...(document && { data: decodeEscaped(document) }),
  };
}

export function isStoredAnimation({ animatorId }: AnimatorMessage): boolean {
  return typeof animatorId === 'number' && animatorId > 0;
}

/** Returns the three forms in which an animation is saved. */
export function saveForms(message: AnimatorMessage): [FormData, FormData, FormData] {
  const { animatorId, uaId, title, data, width, height, imageData, svgData = '' } = message;
  const ids = { animatorId, uaId, dec: 'none' };
  const size = (value: unknown) => (typeof value === 'number' ? value : undefined);
  return [
    formOf({ ...ids, title, data, width: size(width), height: size(height) }),
    formOf({ ...ids, imageData }),
    formOf({ svgData: encodeURIComponent(svgData), ...ids }, true),
  ];
}

function formOf(fields: Record<string, string | number | undefined>, withEmpty = false): FormData {
  const form = new FormData();
  for (const [name, value] of Object.entries(fields)) {
    if (value !== undefined && (value !== '' || withEmpty)) form.append(name, String(value));
  }
  return form;
}
