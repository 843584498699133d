/*
 * Paints a finished layout onto PDF pages through one shared `PdfPaper`. For each page it draws
 * the header cells, the section rows and the closing cells, then the footer as decoration. Screen
 * readers follow the order of the `tag` calls, so changing the drawing order also changes the
 * reading order. Positions come from the layout, but title, band and text offsets are worked out
 * again here with the layout's functions, so both sides must keep using the same ones.
 */
import { noteStyleOf } from '../../plan/plan-styles';
import type { SessionEntityBean } from '../../plan/session-plan';
import { FenkPrimaryTemplate } from '../../plan/templates/landscape-templates';
import { LOGO } from '../../plan/templates/template-cells';
import {
  calculateSectionPracticeTitleHeight,
  calculateSessionSectionTitleHeight,
  COLUMN_SIZE,
  columnHeadersHeight,
  ROW_SIZE,
  SECTION_SIZE,
  titleLines,
} from '../layout/body';
import { BADGE, CELL_PADDING, isTitle, LABEL_SIZE, labelHeight, sizeOf } from '../layout/cells';
import { paragraphsOf } from '../layout/markup';
import {
  HEADING_SIZE,
  headingLeft,
  headingLines,
  notePadding,
  PADDING,
  textTop,
} from '../layout/notes';
import type { PlanLayout } from '../layout/print-layout';
import type {
  PrintedCell,
  PrintedColumn,
  PrintedNote,
  PrintedRow,
  PrintedSection,
} from '../layout/printed-plan';
import { lineHeight, linesOf, textHeight } from '../layout/text';
import { readColour } from './colour';
import { drawPageFooter, type PageFooter } from './page-footer';
import type { PdfPaper, Tag } from './pdf-paper';
import type { PrintArt } from './print-art';

const QUIET = '#656565';

/** Draws all pages of a plan after its layout was calculated. */
export function drawDoc(
  layout: PlanLayout,
  plan: SessionEntityBean,
  art: PrintArt,
  paper: PdfPaper,
  { link }: Pick<PageFooter, 'link'>,
): void {
  const drawing = new PlanDrawing(layout, plan, art, paper);
  // The whole header is searched, but the result counts only for page 1, so later pages get the
  // logo in their footer.
  const hasLogo = layout.header.flat().some(({ cell }) => cell.image === LOGO);
  for (let page = 1; page <= layout.pages; page++) {
    // The page must exist before anything is drawn, because the paper has no page of its own at
    // the start.
    paper.addPage(layout.sheet.width, layout.sheet.height);
    drawing.draw(page);
    // Boxes and codes inside the footer call `decorate` again; those nested calls join this one
    // artifact.
    paper.decorate(() =>
      drawPageFooter({ link, page, layout, plan, art, hasLogo: page === 1 && hasLogo }, paper),
    );
  }
}

/**
 * `drawTitle` also passes this object on as the look of the text, where only `size` and `colour`
 * matter.
 */
interface TitleLook {
  height: number;
  size: number;
  /** Colour of the bar at the left edge. */
  bar: string;
  /** Space above the text. */
  above: number;
  /**
   * Without a fill, the title's box shows only its border.
   */
  fill?: string;
  colour?: string;
}

class PlanDrawing {
  constructor(
    private readonly layout: PlanLayout,
    private readonly plan: SessionEntityBean,
    private readonly art: PrintArt,
    private readonly paper: PdfPaper,
  ) {}

  draw(page: number): void {
    const { header, sections, closing } = this.layout;
    // The first cell decides the page of its whole row, so a header or closing row must hold at
    // least one cell.
    const isHere = (row: PrintedCell[]) => row[0].page === page;
    for (const cell of header.filter(isHere).flat()) this.drawCell(cell);
    for (const section of sections) {
      // A section can spread over several pages, so the page is checked for each row and not for
      // the section.
      for (const row of section.rows) if (row.page === page) this.drawRow(row, section);
    }
    for (const cell of closing.filter(isHere).flat()) this.drawCell(cell);
  }

  /**
   * Draws from back to front: box, label, value, image. `y` starts as the top of the label and
   * later becomes the baseline of the value.
   */
  private drawCell(printed: PrintedCell): void {
    const { cell, label, labelWidth, lines, width, height } = printed;
    const { paper } = this;
    const fill = this.fillOf(printed);
    if (cell.borders) paper.box(printed.x, printed.y, width, height, { fill });
    const size = sizeOf(cell);
    let x = printed.x + CELL_PADDING;
    let y = printed.y + CELL_PADDING + (isTitle(cell) && size > 9 ? CELL_PADDING : 0);
    // Without a label there is nothing to stand beside, so the value then takes the stacked path,
    // which adds no label height.
    const isOneLine = cell.sideBySide && label.length > 0;
    const valueTop = isOneLine
      ? y
      : y + (label.length ? labelHeight(label, paper) + CELL_PADDING : 0);
    const base = valueTop + textHeight(paper, size);
    if (label.length) {
      // A label beside its value has the same baseline.
      const labelBase = isOneLine ? base : y + textHeight(paper, LABEL_SIZE);
      const look = { size: LABEL_SIZE, colour: QUIET };
      paper.tag('P', () => paper.lines(label, x, labelBase, look));
    }
    if (isOneLine) x += labelWidth;
    y = base;
    if (lines.length) {
      // The badge is higher than a line. Below the first row, it must not cover the texts above.
      const isFirst = printed.y <= this.layout.sheet.top;
      if (isTitle(cell)) x += this.drawBadge(x, isFirst ? y - 18.4 : printed.y);
      // White text is only legible on a coloured background.
      const colour = cell.fontColour === 'white' && !fill ? '' : cell.fontColour;
      // Only the title on page 1 becomes the main heading; on later pages the same field is an
      // ordinary paragraph.
      const tag = cell.sessionVar === 'title' && printed.page === 1 ? 'H1' : 'P';
      // An empty `colour` makes the paper use its standard ink.
      paper.tag(tag, () => paper.lines(lines, x, y, { size, colour }));
    }
    if (cell.image) this.drawCellImage(printed);
  }

  /**
   * In this one template, the first header field is coloured by the value of the second. If that
   * value is missing, the cell's own background colour is not used instead.
   */
  private fillOf({ cell }: PrintedCell): string | undefined {
    const isBand =
      this.layout.template instanceof FenkPrimaryTemplate && cell.sessionVar === 'headerFields[0]';
    const colour = isBand ? this.plan.headerFields?.[1]?.value : cell.backgroundColour;
    return readColour(colour ?? '');
  }

  /**
   * Returns the width that the badge takes up, including its gap, so that the title can move
   * right; 0 if there is no picture, which leaves the title in place.
   */
  private drawBadge(x: number, top: number): number {
    const badge = this.art.pictures.get(this.art.groupIcon ?? '');
    if (!badge) return 0;
    // `image` doesn't mark its content by itself, so it needs `decorate` here, unlike `box` and
    // `drawing`.
    this.paper.decorate(() => this.paper.image(badge, x, top, BADGE.width, BADGE.width));
    return BADGE.width + BADGE.gap;
  }

  private drawCellImage({ cell, x, y, width }: PrintedCell): void {
    const { image, imageWidth, imageHeight, textAlign } = cell;
    // An unset alignment counts as left. For `center`, a 40 wide image in a 100 wide cell starts
    // 30 from the cell's left edge.
    const left = {
      '': x + CELL_PADDING,
      left: x + CELL_PADDING,
      center: x + (width - imageWidth) / 2,
      right: x + width - CELL_PADDING - imageWidth,
    }[textAlign];
    const top = y + CELL_PADDING;
    // SVG drawings are stored under the plain image name, pictures under the host followed by the
    // name. A drawing wins if both exist, and nothing is drawn if neither does.
    const drawing = this.art.drawings.get(image);
    const picture = this.art.pictures.get(this.art.hosts.chatProduct + image);
    if (drawing) this.paper.drawing(drawing, left, top, imageWidth);
    else if (picture) {
      this.paper.decorate(() => this.paper.image(picture, left, top, imageWidth, imageHeight));
    }
  }

  private drawRow(row: PrintedRow, section: PrintedSection): void {
    const { paper } = this;
    const { sheet, template, sections } = this.layout;
    // Compares by identity with the first row of the first section that has rows, so the column
    // headers appear once in the plan, not on each page.
    const isFirst = row === sections.find(({ rows }) => rows.length)?.rows[0];
    const band = isFirst ? columnHeadersHeight(template, paper) : 0;
    const sectionHeight = calculateSessionSectionTitleHeight(section, row, sheet, paper);
    if (sectionHeight) {
      // `row.y` is the top of the row's own title; section title and column headers sit above it.
      // With `row.y` 200, a band of 20 and a section height of 30, the section title starts at 150
      // and the headers at 180.
      const top = row.y - band - sectionHeight;
      const look = { height: sectionHeight, size: SECTION_SIZE, bar: '#FBAB1B', fill: '#F4F4F4' };
      this.drawTitle(section.title, 'H2', top, { ...look, above: 7.5, colour: QUIET });
    }
    if (band) this.drawColumnHeaders(row, band);
    const titleHeight = calculateSectionPracticeTitleHeight(row, sheet, paper);
    if (titleHeight) {
      const look = { height: titleHeight, size: ROW_SIZE, bar: '#34A2D1', above: 5 };
      // Practice titles move up one heading level if their section has no title, so that no level
      // is skipped.
      this.drawTitle(row.title, section.title ? 'H3' : 'H2', row.y, look);
    }
    for (const column of row.columns) this.drawColumn(column, row, titleHeight);
  }

  private drawTitle(title: string, tag: Tag, y: number, look: TitleLook): void {
    const { paper } = this;
    const { sheet } = this.layout;
    paper.box(sheet.left, y, sheet.innerWidth, look.height, { fill: look.fill });
    // The bar is painted after the box, or the box's fill would cover it. It is 4 wide, and the
    // text starts at 10, which leaves a gap of 6.
    paper.box(sheet.left, y, 4, look.height, { fill: look.bar, stroke: 'none' });
    const lines = titleLines(title, look.size, sheet, paper);
    const base = y + look.above + textHeight(paper, look.size);
    paper.tag(tag, () => paper.lines(lines, sheet.left + 10, base, look));
  }

  /**
   * Titles are matched to columns by index. A column without a title gets no header box either.
   */
  private drawColumnHeaders(row: PrintedRow, band: number): void {
    const { paper } = this;
    row.columns.forEach(({ x, width }, index) => {
      const title = this.layout.template.columnHeaders.columns[index]?.title.toUpperCase();
      if (!title) return;
      const look = { size: COLUMN_SIZE, colour: QUIET };
      // The title is measured in capitals, as it is drawn. In a column at 40 that is 200 wide, a
      // title of 60 starts at 110.
      const left = x + (width - paper.width(title, 'normal', COLUMN_SIZE)) / 2;
      const base = row.y - band + 4 + textHeight(paper, COLUMN_SIZE);
      paper.box(x, row.y - band, width, band, { fill: '#F9F9F9' });
      paper.tag('P', () => paper.text(title, left, base, look));
    });
  }

  /**
   * Notes draw their own frames, so only an empty column needs one here. With `row.y` 100, a row
   * height of 80 and a title of 20, it starts at 120 and is 60 high.
   */
  private drawColumn(column: PrintedColumn, row: PrintedRow, titleHeight: number): void {
    const { x, width, notes } = column;
    // A row that continues from the previous page can have empty columns.
    if (!notes.length) this.paper.box(x, row.y + titleHeight, width, row.height - titleHeight);
    for (const note of notes) this.drawNote(note, column);
  }

  private drawNote(note: PrintedNote, { x, width }: PrintedColumn): void {
    const { paper } = this;
    paper.box(x, note.y, width, note.height);
    this.drawHeading(note, x, width);
    const top = note.y + textTop(note, width, paper);
    // Asking for the text's top as if there were no pictures gives the place where the first
    // picture starts.
    let pictureTop = note.y + textTop({ ...note, pictures: [] }, width, paper);
    for (const { address, name, width: across, height } of note.pictures) {
      const picture = this.art.pictures.get(address);
      const left = note.isBeside ? x + width - across - PADDING : x + (width - across) / 2;
      // The drawing callback must keep this picture's position, while `pictureTop` moves on for
      // the next one.
      const at = pictureTop;
      const label = name || 'Diagram';
      if (picture) {
        paper.tag('Figure', () => paper.image(picture, left, at, across, height), label);
      } else if (address) this.drawLostPicture(label, { left, top: at, across, height });
      // The room is used up even if neither a picture nor a frame was drawn, so the following
      // pictures keep their places.
      pictureTop += height + PADDING;
    }
    this.drawParagraphs(note, x + notePadding(width), top + lineHeight(paper, note.fontSize));
  }

  /** Draws a frame with the name of a picture that could not be loaded. */
  private drawLostPicture(
    name: string,
    { left, top, across, height }: { left: number; top: number; across: number; height: number },
  ): void {
    const { paper } = this;
    paper.box(left, top, across, height);
    const look = { size: ROW_SIZE, widthAt: () => across - 2 * PADDING };
    // Drops lines that would reach into the bottom padding, so a long name can't run out of a low
    // frame.
    const lines = linesOf(paragraphsOf(name), look, paper).filter(
      (line) => line.top + lineHeight(paper, ROW_SIZE) < height - PADDING,
    );
    const base = top + PADDING + textHeight(paper, ROW_SIZE);
    paper.tag('P', () => paper.lines(lines, left + PADDING, base, { ...look, colour: QUIET }));
  }

  private drawParagraphs({ lines, fontSize }: PrintedNote, x: number, y: number): void {
    const { paper } = this;
    // Gives each paragraph its own tag. The set compares paragraphs by identity and keeps their
    // first order.
    for (const paragraph of new Set(lines.map((line) => line.paragraph))) {
      // Lines without runs can be left out without closing the gap, because each line carries its
      // own `top` offset from the shared `y`.
      const own = lines.filter((line) => line.paragraph === paragraph && line.runs.length);
      if (own.length) paper.tag('P', () => paper.lines(own, x, y, { size: fontSize }));
    }
  }

  private drawHeading({ heading, y }: PrintedNote, x: number, width: number): void {
    const { paper } = this;
    const lines = headingLines(heading, width, paper);
    // Without heading text, the coloured bar and the icon are left out too.
    if (!lines.length) return;
    const style = noteStyleOf(heading);
    const left = x + headingLeft(heading, width);
    if (style) {
      paper.box(x, y, width, 5, { fill: style.headingBar.fillColour, stroke: 'none' });
      const icon = this.art.drawings.get(style.iconPath);
      // The icon is drawn only if the heading is indented far enough; otherwise it would lie under
      // the text.
      if (icon && left > x + 2 * PADDING) paper.drawing(icon, x + 10, y + 10, 16, true);
    }
    // A styled heading starts three paddings down, which leaves room for the bar; a plain one
    // starts after one.
    const base = y + (style ? 3 : 1) * PADDING + textHeight(paper, HEADING_SIZE);
    paper.tag('H4', () => paper.lines(lines, left, base, { size: HEADING_SIZE }));
  }
}
