/** The writer's own types leave this part out. */
declare module 'pdfkit/output' {
  export function toBytes(document: unknown): Promise<Uint8Array<ArrayBuffer>>;
}
