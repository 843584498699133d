import type { Settings } from '../../core/settings';
import { noteStyles } from '../../plan/plan-styles';
import type { SessionEntityBean } from '../../plan/session-plan';
import { LOGO } from '../../plan/templates/template-cells';
import { drawDoc } from '../drawing/draw-plan';
import { type DrawLetters, type FontFiles, PdfPaper } from '../drawing/pdf-paper';
import type { loadPicture } from '../drawing/pictures';
import type { PrintArt } from '../drawing/print-art';
import { type PictureSource, setupDoc } from '../layout/convert-plan';
import { layOut, type PlanLayout } from '../layout/print-layout';

export interface PrintFiles {
  fonts: FontFiles;
  /** The logo and the notes' icons as SVG, by their path. */
  drawings: ReadonlyMap<string, string>;
}

const FACES = ['normal', 'bold', 'italic', 'bolditalic'] as const;

/** Longest wait for one of these files; ms. */
const TIMEOUT_MS = 60_000;

/** Loads the fonts and icons for printing; rejects if one is missing. */
export async function getRequiredFiles(): Promise<PrintFiles> {
  const read = async (path: string) => {
    const reply = await fetch(path, { signal: AbortSignal.timeout(TIMEOUT_MS) });
    if (!reply.ok) throw new Error(`${path} did not load.`);
    return reply;
  };
  const readFont = async (face: string) =>
    (await read(`assets/fonts/print-${face}.woff`)).arrayBuffer();
  const paths = new Set([LOGO, ...Object.values(noteStyles()).map(({ iconPath }) => iconPath)]);
  const [fonts, drawings] = await Promise.all([
    Promise.all(FACES.map(async (face) => [face, await readFont(face)])),
    Promise.all([...paths].map(async (path) => [path, await (await read(path)).text()] as const)),
  ]);
  return { fonts: Object.fromEntries(fonts), drawings: new Map(drawings) };
}

export interface PrintOptions extends PictureSource {
  files: PrintFiles;
  /** Address that opens the plan in a browser; printed as a QR code. */
  link?: string;
  /** Address of the icon of the coach's group. */
  groupIcon?: string;
  language: string;
  drawLetters: DrawLetters;
  loadPicture: typeof loadPicture;
  /** Called when the layout is done and only the pictures are still loading. */
  waiting?(): void;
}

/** Returns a plan as a PDF document. */
export async function buildPdf(
  plan: SessionEntityBean,
  options: PrintOptions,
): Promise<Uint8Array<ArrayBuffer>> {
  const { files, link, hosts, language, drawLetters } = options;
  const groupIcon = plan.publishedSessionUrl ? undefined : options.groupIcon;
  const printed = setupDoc(plan, options);
  const title = (plan.title ?? '').trim() || printed.template.documentName;
  const paper = new PdfPaper(files.fonts, drawLetters, { title, language });
  const layout = layOut(printed, plan, { hasCode: !!link, hasBadge: !!groupIcon, measure: paper });
  options.waiting?.();
  const wanted = picturesOf(layout, hosts, groupIcon);
  const pictures = new Map<string, Uint8Array>();
  await Promise.all(
    [...wanted].map(async ([address, width]) => {
      const picture = await options.loadPicture(address, width, hosts);
      if (picture) pictures.set(address, picture);
    }),
  );
  const art: PrintArt = { pictures, drawings: files.drawings, groupIcon, hosts };
  drawDoc(layout, plan, art, paper, { link });
  return paper.finish();
}

/** Returns the address of each picture, with the largest width at which it is shown. */
function picturesOf(
  { header, sections }: PlanLayout,
  { chatProduct }: Settings,
  groupIcon?: string,
): Map<string, number> {
  const cells = header.flat().filter(({ cell }) => cell.image && cell.image !== LOGO);
  const columns = sections.flatMap(({ rows }) => rows.flatMap((row) => row.columns));
  const notes = columns.flatMap((column) => column.notes);
  const all = [
    ...cells.map(({ cell }) => ({ address: chatProduct + cell.image, width: cell.imageWidth })),
    ...notes.flatMap((note) => note.pictures),
    ...(groupIcon ? [{ address: groupIcon, width: 23 }] : []),
  ];
  const widths = new Map<string, number>();
  for (const { address, width } of all) {
    widths.set(address, Math.max(width, widths.get(address) ?? 0));
  }
  return widths;
}
