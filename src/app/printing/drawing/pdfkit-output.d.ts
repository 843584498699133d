/** PDFKit's own types don't declare this module. */
declare module 'pdfkit/output' {
  export function toBytes(document: unknown): Promise<Uint8Array<ArrayBuffer>>;
}
