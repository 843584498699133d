import { inSize } from './sketch-picture';

/** Fields that decide the picture of a session plan, or of a document that is stored as one. */
export interface PicturedPlan {
  sessionEntityId?: number;
  /** A path or complete address; its subfolder "i" holds the pictures of the pages. */
  directory?: string;
  /** Path of an uploaded file on the media host. */
  resourceLocation?: string;
  /** Types of uploads contain "aws-", such as "aws-application/pdf". */
  fileType?: string;
  publishedSessionUrl?: string;
  pdfUrl?: string;
  sections?: unknown[];
}

export interface PlanPictureOptions {
  mainServer: string;
  mediaHost: string;
  /** See `Settings`. */
  productWord: string;
  size?: string;
  /** Whether the plan is in the user's folders. */
  fromFolders?: boolean;
}

export type PlanPicture = { address: string } | { icon: 'file-pdf' | 'file-word' };

const PLACEHOLDER = 'assets/gfx/session/portraitPreview.png';
const PDF = 'aws-application/pdf';

/** Returns what to show for a plan at first; nothing for an uploaded PDF without a folder. */
export function planPicture(
  plan: PicturedPlan,
  options: PlanPictureOptions,
): PlanPicture | undefined {
  if (!hasDirectory(plan)) {
    return plan.directory === '' || plan.fileType !== PDF ? { address: PLACEHOLDER } : undefined;
  }
  if (plan.resourceLocation?.includes('.docx')) return { icon: 'file-word' };
  return { address: pageAddress(plan, plan.directory, options) };
}

export function hasDirectory(plan: PicturedPlan): plan is PicturedPlan & { directory: string } {
  return !!plan.directory;
}

/** The numbers at the end are different for each case, so that their cached pictures don't mix. */
function pageAddress(plan: PicturedPlan, directory: string, options: PlanPictureOptions): string {
  const { mainServer, mediaHost, productWord, fromFolders } = options;
  const { resourceLocation, pdfUrl } = plan;
  const size = (usual: string) => options.size || usual;
  const isUpload = !!plan.fileType?.includes('aws-') && !!resourceLocation;
  const index = directory.indexOf('upload/');
  const onMedia = directory.includes(productWord) ? '' : `${mediaHost}/thumbnail`;
  const onMain = directory.includes('https') ? '' : `${mainServer}/`;
  if (index >= 0 && index <= 2 && !plan.publishedSessionUrl) {
    return isUpload
      ? `${onMedia}${folderOf(resourceLocation)}${size('d')}.png?79`
      : `${onMedia}${directory}/i/${size('a')}.png?84`;
  }
  if (!fromFolders) return `${onMain}${directory}/i/${size('a')}.png?99`;
  if (isUpload && !pdfUrl) {
    return `${mediaHost}/thumbnail${folderOf(resourceLocation)}${size('d')}.png?79`;
  }
  return pdfUrl
    ? `${onMain}${directory}/i/${size('a')}.png?98`
    : `${onMedia}${directory}/i/${size('d')}.png?82`;
}

/** Returns what to show when the picture at an address did not load. */
export function planPictureInPlaceOf(
  failed: string,
  plan: PicturedPlan,
  { mainServer, mediaHost, productWord, size }: PlanPictureOptions,
): PlanPicture {
  const { directory = '', resourceLocation: file = '' } = plan;
  if (plan.fileType === PDF) {
    if (file.includes('thumbnail/conversation') || file.includes('.png')) {
      return { address: inSize(`${mediaHost}/${file}`, size) };
    }
    if (file.startsWith('/upload/users')) {
      return { address: `${mediaHost}/thumbnail${folderOf(file)}${size || 'd'}.png` };
    }
    return { icon: 'file-pdf' };
  }
  if (failed.includes(mediaHost)) {
    const slash = directory.startsWith('/') ? '' : '/';
    const host = directory.includes(productWord) ? '' : mainServer + slash;
    const address = `${host}${directory}/i/${size || 'd'}.png`;
    // If both hosts are the same server, this address has already failed.
    if (address !== failed) return { address };
  }
  return file.includes('docx') ? { icon: 'file-word' } : { address: PLACEHOLDER };
}

function folderOf(file: string): string {
  return file.slice(0, file.lastIndexOf('/') + 1);
}
