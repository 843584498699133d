import { PdfPaper } from '../drawing/pdf-paper';
import type { PrintFiles } from './build-pdf';

/** Returns a PDF with a message that explains why a plan can't be printed. */
export function errorPdf(message: string, { fonts }: PrintFiles): Promise<Uint8Array<ArrayBuffer>> {
  const paper = new PdfPaper(fonts, () => undefined, { title: 'Error', language: 'en' });
  paper.addPage(841.89, 595.28);
  paper.tag('P', () => paper.text(message, 100, 100, { size: 12 }));
  return paper.finish();
}
