/** Pictures and videos are stored as sketches, all other files like plans. */
export type KvFileType = 'sketch' | 'sessionEntity';

export interface FileKind {
  kvFileType: KvFileType;
  /** The server's name for the kind of file, which for some is the MIME type. */
  purpose: string;
}

const OFFICE = 'application/vnd.openxmlformats-officedocument';

/**
 * Types of files that some browsers don't recognise: those of iPhones, and documents on computers
 * without a program for them.
 */
const TYPES: Record<string, string | undefined> = {
  doc: 'application/msword',
  docx: `${OFFICE}.wordprocessingml.document`,
  pdf: 'application/pdf',
  ppt: 'application/vnd.ms-powerpoint',
  pptx: `${OFFICE}.presentationml.presentation`,
  xls: 'application/vnd.ms-excel',
  xlsx: `${OFFICE}.spreadsheetml.sheet`,
  heic: 'image/heic',
  heif: 'image/heif',
  mov: 'video/quicktime',
};

/** Returns the MIME type of a file; empty if it is unknown. */
export function mimeTypeOf({ name, type }: File): string {
  return type || (TYPES[name.slice(name.lastIndexOf('.') + 1).toLowerCase()] ?? '');
}

const PLAYABLE = ['mp4', 'm4v', 'quicktime', 'mov', '3gp'];

export function fileKind(mimeType: string): FileKind {
  const has = (part: string) => mimeType.includes(part);
  const isMedia = has('image') || has('video');
  return { kvFileType: isMedia ? 'sketch' : 'sessionEntity', purpose: purposeOf(mimeType, has) };
}

function purposeOf(mimeType: string, has: (part: string) => boolean): string {
  if (has('powerpoint')) return 'PPT';
  if (has('msword') || (has('officedocument') && has('word'))) return 'MSWORD';
  if (has('image')) return mimeType;
  if (has('pdf')) return 'PDF';
  if (has('video')) return PLAYABLE.some(has) ? 'mediaVideo' : mimeType;
  return 'unknown';
}

/**
 * Returns the name under which a file is stored: without special characters, and unique by its
 * timestamp.
 */
export function storedName(name: string, now: number): string {
  if (!name) return 'KestrovaUpload';
  const dot = name.lastIndexOf('.');
  const end = dot < 0 ? name.length - 1 : dot;
  const stamped = `${name.slice(0, end)}-${now}${name.slice(end)}`;
  const plain = stamped
    .trim()
    .replace(/[^\w.-]/g, '-')
    .replace(/-+/g, '-');
  return plain.length > 1 ? plain.replace(/^-/, '').replace(/-$/, '') : plain;
}

/** Returns the size to which a phone shrinks a video before uploading it. */
export function sentVideoSize(width: number, height: number): { width: number; height: number } {
  const ratio = width / height;
  const sent = Math.min(width, ratio < 1 ? 360 : 480);
  return { width: sent, height: Math.round(sent / ratio) };
}
