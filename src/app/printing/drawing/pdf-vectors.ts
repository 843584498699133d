/*
 * Turns the shape calls of the SVG converter into PDFKit paths on the current page. Fill and
 * stroke colours are kept here until a shape is painted, so they must be set before it, while the
 * line width goes straight to the document. Text is handed to a callback with the current fill
 * colour.
 */
import type { Face } from '../layout/text';
import type { PaintStyle, SubpathLines, VectorWriter } from './svg-to-pdf';

type DrawText = (
  text: string,
  x: number,
  y: number,
  look: { size: number; face: Face; colour: string },
) => void;

/** Draws the shapes of an SVG on the document's page. */
export class PdfVectors implements VectorWriter {
  private fill = 'black';
  private stroke = 'black';

  constructor(
    private readonly doc: PDFKit.PDFDocument,
    private readonly drawText: DrawText,
  ) {}

  setFill(colour: string): void {
    this.fill = colour;
  }

  setStroke(colour: string): void {
    this.stroke = colour;
  }

  setLineWidth(width: number): void {
    this.doc.lineWidth(width);
  }

  line(x1: number, y1: number, x2: number, y2: number): void {
    this.doc.moveTo(x1, y1).lineTo(x2, y2).stroke(this.stroke);
  }

  rect(x: number, y: number, width: number, height: number, style: PaintStyle): void {
    if (style) this.paint(this.doc.rect(x, y, width, height), style);
  }

  ellipse(x: number, y: number, radiusX: number, radiusY: number, style: PaintStyle): void {
    if (style) this.paint(this.doc.ellipse(x, y, radiusX, radiusY), style);
  }

  /**
   * All parts are outlined before a single paint, so that the fill rule can leave holes where they
   * overlap. Without a style no path may be started, or the next paint would include it.
   */
  lines(parts: readonly SubpathLines[], style: PaintStyle): void {
    if (!style) return;
    for (const part of parts) this.outline(part);
    this.paint(this.doc, style);
  }

  letters(text: string, x: number, y: number, size: number, face: Face): void {
    this.drawText(text, x, y, { size, face, colour: this.fill });
  }

  private outline({ x, y, lines, closed }: SubpathLines): void {
    this.doc.moveTo(x, y);
    let [left, top] = [x, y];
    for (const segment of lines) {
      // Values are x and y in turn, relative to the segment's start: from (10, 20), `[5, -3]`
      // leads to (15, 17).
      const points = segment.map((value, index) => value + (index % 2 ? top : left));
      if (points.length === 6) {
        this.doc.bezierCurveTo(...(points as [number, number, number, number, number, number]));
      } else this.doc.lineTo(points[0], points[1]);
      // The last pair is the end point, from which the next segment counts.
      [left, top] = points.slice(-2);
    }
    if (closed) this.doc.closePath();
  }

  private paint(doc: PDFKit.PDFDocument, style: NonNullable<PaintStyle>): void {
    const rule = style.endsWith('*') ? 'even-odd' : 'non-zero';
    if (style === 'S') doc.stroke(this.stroke);
    else if (style === 'F' || style === 'f*') doc.fill(this.fill, rule);
    else doc.fillAndStroke(this.fill, this.stroke, rule);
  }
}
