import PDFDocument from 'pdfkit';
import { toBytes } from 'pdfkit/output';
import { encode } from 'uqr';
import { lettersOf } from '../../core/letters';
import {
  type Face,
  type Measure,
  plainText,
  type PlacedRun,
  type Run,
  type TextLine,
} from '../layout/text';
import { placeByDirection, RIGHT_TO_LEFT } from './direction';
import { PdfVectors } from './pdf-vectors';
import { svgElementToPdf } from './svg-to-pdf';

export type FontFiles = Record<Face, ArrayBuffer>;

/** A picture of text that the document's fonts can't show, such as emoji or Chinese. */
export interface LetterPicture {
  /** Width at font size 1. */
  width: number;
  image: Uint8Array;
}
export type DrawLetters = (text: string, face: Face) => LetterPicture | undefined;

export type Tag = 'H1' | 'H2' | 'H3' | 'H4' | 'P' | 'Figure';

export interface TextLook extends Partial<Pick<Run, 'face' | 'underline' | 'strike'>> {
  size: number;
  colour?: string;
}

const INK = '#323232';
export const BORDER = '#E5E5E5';
/** Distance from the baseline to the lower edge of a `LetterPicture`, at font size 1. */
export const LETTER_DEPTH = 0.25;
export const LETTER_HEIGHT = 1.25;
/** Thickness of underlines and strikethroughs, and their height above the text's baseline, in em. */
const RULE_WIDTH = 0.06;
const UNDERLINE_HEIGHT = -0.12;
const STRIKE_HEIGHT = 0.25;

interface Piece {
  text: string;
  picture?: LetterPicture;
  width: number;
}

/**
 * Draws on the pages of a PDF document. Screen readers and searches find only what is drawn within
 * `tag`; everything else counts as decoration.
 */
export class PdfPaper implements Measure {
  private readonly doc: PDFKit.PDFDocument;
  private readonly bytes: Promise<Uint8Array<ArrayBuffer>>;
  private readonly root: ReturnType<PDFKit.PDFDocument['struct']>;
  private readonly pieces = new Map<string, Piece[]>();
  private readonly images = new Map<Uint8Array, OpenImage>();
  private readonly lineHeight: number;
  private isMarked = false;

  constructor(
    fonts: FontFiles,
    private readonly drawLetters: DrawLetters,
    { title, language }: { title: string; language: string },
  ) {
    this.doc = new PDFDocument({
      font: null as never,
      autoFirstPage: false,
      bufferPages: true,
      pdfVersion: '1.7',
      subset: 'PDF/UA' as never,
      tagged: true,
      lang: language,
      displayTitle: true,
      info: { Title: title, Creator: 'Kestrova', Producer: 'Kestrova' },
    });
    for (const [face, file] of Object.entries(fonts)) this.doc.registerFont(face, file);
    this.bytes = toBytes(this.doc);
    this.root = this.doc.struct('Document');
    this.doc.addStructure(this.root);
    this.lineHeight = this.doc.font('normal').fontSize(100).currentLineHeight(true) / 100;
  }

  height(size: number): number {
    return this.lineHeight * size;
  }

  width(text: string, face: Face, size: number): number {
    return this.piecesOf(text, face).reduce((sum, { width }) => sum + width, 0) * size;
  }

  addPage(width: number, height: number): void {
    this.doc.addPage({ size: [width, height], margin: 0 });
  }

  /** Screen readers read what `draw` adds, in the order of the calls. */
  tag(type: Tag, draw: () => void, alt?: string): void {
    this.root.add(this.doc.struct(type, alt ? { alt } : {}, [() => this.marked(draw)]));
  }

  /** Screen readers skip what `draw` adds, such as lines, colours and the footer of each page. */
  decorate(draw: () => void): void {
    if (this.isMarked) return draw();
    this.marked(() => {
      this.doc.markContent('Artifact', { type: 'Layout' });
      draw();
      this.doc.endMarkedContent();
    });
  }

  private marked(draw: () => void): void {
    this.isMarked = true;
    draw();
    this.isMarked = false;
  }

  box(
    x: number,
    y: number,
    width: number,
    height: number,
    { fill, stroke = BORDER }: { fill?: string; stroke?: string } = {},
  ): void {
    this.decorate(() => {
      this.doc.rect(x, y, width, height).lineWidth(0.5);
      if (fill && stroke !== 'none') this.doc.fillAndStroke(fill, stroke);
      else if (fill) this.doc.fill(fill);
      else this.doc.stroke(stroke);
    });
  }

  /** Draws text on one line; `y` is its baseline. */
  text(text: string, x: number, y: number, look: TextLook): void {
    const { size, face = 'normal', underline, strike } = look;
    const run = { text, x, face, underline, strike };
    for (const part of this.placed([run], size, () => text)) this.run(part, y, look);
  }

  private placed(runs: readonly PlacedRun[], size: number, paragraph: () => string) {
    const widthOf = ({ text, face }: Run) => this.width(text, face, size);
    return placeByDirection(runs, () => RIGHT_TO_LEFT.test(paragraph()), widthOf);
  }

  private run({ text, x, face, underline, strike }: PlacedRun, y: number, look: TextLook): void {
    const { size, colour } = look;
    let at = x;
    for (const piece of this.piecesOf(text, face)) {
      if (piece.picture) this.drawPicture(piece, at, y, size);
      else {
        this.doc
          .font(face)
          .fontSize(size)
          .fillColor(colour || INK)
          .text(piece.text, at, y, { lineBreak: false, baseline: 'alphabetic' });
      }
      at += piece.width * size;
    }
    const rule = (height: number) => {
      const end = x + this.width(text.trimEnd(), face, size);
      const level = y - height * size;
      const path = this.doc.moveTo(x, level).lineTo(end, level);
      path.lineWidth(RULE_WIDTH * size).stroke(colour || INK);
    };
    if (underline) rule(UNDERLINE_HEIGHT);
    if (strike) rule(STRIKE_HEIGHT);
  }

  /** Draws lines from `linesOf`; `y` is the baseline of the first one. */
  lines(lines: readonly TextLine[], x: number, y: number, look: Omit<TextLook, 'face'>): void {
    lines.forEach(({ runs, top, paragraph }, index) => {
      const separator = lines[index + 1]?.words[0]?.joined ? '' : ' ';
      // The bullet or number of a list item stays on the left.
      const markers = runs[0]?.text === paragraph.marker ? 1 : 0;
      const words = this.placed(runs.slice(markers), look.size, () => plainText([paragraph]));
      [...runs.slice(0, markers), ...words].forEach((run, at, all) => {
        const isLast = at === all.length - 1 && index < lines.length - 1;
        const text = isLast ? run.text + separator : run.text;
        this.run({ ...run, text, x: x + run.x }, y + top, look);
      });
    });
  }

  /** Draws a picture in the middle of a box, as large as it fits in. */
  image(image: Uint8Array, x: number, y: number, width: number, height: number): void {
    let opened = this.images.get(image);
    if (!opened) {
      opened = (this.doc as unknown as OpensImages).openImage(image);
      this.images.set(image, opened);
    }
    this.doc.image(opened, x, y, { fit: [width, height], align: 'center', valign: 'center' });
  }

  /** Draws a QR code. */
  qrCode(content: string, x: number, y: number, width: number): void {
    const { data, size } = encode(content, { ecc: 'M', border: 0 });
    const unit = width / size;
    this.decorate(() => {
      data.forEach((row, line) => {
        for (let start = row.indexOf(true); start >= 0; start = row.indexOf(true, start)) {
          const end = row.indexOf(false, start);
          const length = (end < 0 ? size : end) - start;
          this.doc.rect(x + start * unit, y + line * unit, length * unit, unit);
          start += length;
        }
      });
      this.doc.fill('#000000');
    });
  }

  async finish(): Promise<Uint8Array<ArrayBuffer>> {
    this.root.end();
    this.doc.end();
    return this.bytes;
  }

  /** Draws the logo or an icon from its SVG. */
  drawing(svg: string, x: number, y: number, width: number, adjustY = false): void {
    const root = new DOMParser().parseFromString(svg, 'image/svg+xml').documentElement;
    const letters = (text: string, left: number, base: number, look: TextLook) =>
      this.text(text, left, base, look);
    this.decorate(() => {
      svgElementToPdf(root, new PdfVectors(this.doc, letters), { x, y, width, adjustY, scale: 1 });
    });
  }

  private drawPicture({ text, picture }: Piece, x: number, y: number, size: number): void {
    if (!picture) return;
    // Lets readers search and copy the text that the picture shows.
    this.doc.markContent('Span', { actual: text });
    const top = y + (LETTER_DEPTH - LETTER_HEIGHT) * size;
    this.image(picture.image, x, top, picture.width * size, LETTER_HEIGHT * size);
    this.doc.endMarkedContent();
  }

  /** Splits a text into pieces that the font can show and pieces that need a picture. */
  private piecesOf(text: string, face: Face): Piece[] {
    const key = `${face} ${text}`;
    const known = this.pieces.get(key);
    if (known) return known;
    const pieces = this.partsOf(text, face).map((part): Piece => {
      const picture = part.isInFont ? undefined : this.drawLetters(part.text, face);
      const fontWidth = () => this.doc.font(face).fontSize(100).widthOfString(part.text) / 100;
      const width = picture?.width ?? fontWidth();
      return { text: part.text, picture, width };
    });
    this.pieces.set(key, pieces);
    return pieces;
  }

  private partsOf(text: string, face: Face): TextPart[] {
    if (RIGHT_TO_LEFT.test(text)) {
      // Draw the whole phrase as one picture, because its words go from right to left. The space at
      // its end stays text, because it separates two lines.
      const phrase = text.trimEnd();
      const blank = text.slice(phrase.length);
      const picture = { text: phrase, isInFont: false };
      return blank ? [picture, { text: blank, isInFont: true }] : [picture];
    }
    const parts: TextPart[] = [];
    for (const letter of lettersOf(text)) {
      const isInFont = this.hasGlyphs(letter, face);
      const last = parts.at(-1);
      if (last?.isInFont === isInFont) last.text += letter;
      else parts.push({ text: letter, isInFont });
    }
    return parts;
  }

  private hasGlyphs(letters: string, face: Face): boolean {
    this.doc.font(face);
    // PDFKit leaves out missing letters without an error, and has no public way to check for them.
    const { font } = (this.doc as unknown as { _font: { font: FontGlyphs } })._font;
    return [...letters].every((letter) => font.hasGlyphForCodePoint(letter.codePointAt(0) ?? 0));
  }
}

interface TextPart {
  text: string;
  isInFont: boolean;
}

/** Parts of PDFKit that its types don't declare. */
type OpenImage = Parameters<PDFKit.PDFDocument['image']>[0];
interface OpensImages {
  openImage(file: Uint8Array): OpenImage;
}
interface FontGlyphs {
  hasGlyphForCodePoint(code: number): boolean;
}
