import type { CustomPracticeBean } from '../../core/records/custom-practice';
import type { IDrill } from '../../core/records/drill';
import { withoutMarker } from '../../item/description/described-item';
import { sectionsOf } from '../../plan/clipboard-plan';
import { shownItem } from '../../plan/diagram-picture';
import { hasTimeColumn } from '../../plan/layout/column-widths';
import { templateFor } from '../../plan/layout/page-layout';
import { withoutDeleted } from '../../plan/plan-edits';
import { noteStyleOf } from '../../plan/plan-styles';
import type {
  SectionPracticeBean,
  SessionEntityBean,
  SessionPracticeBean,
} from '../../plan/session-plan';
import { isTimeColumn, type PlanTemplate } from '../../plan/templates/plan-template';
import { htmlToText } from '../../ui/texts';

/** Content of a diagram: one of these, or none if its type is unknown. */
export interface Diagram {
  drill?: IDrill;
  item?: CustomPracticeBean;
  /** Id of a YouTube video. */
  video?: string;
}

export interface SlideNote {
  heading: string;
  /** Name of its column, for a block without a heading. */
  columnName?: string;
  /** Rich text. */
  notes: string;
  /** All diagrams except the one shown above the texts. */
  diagrams: Diagram[];
}

/** A slide with a picture and the texts below it. */
export interface SessionSlide {
  type: 'heading' | 'practiceRow' | 'footer';
  /** Identifies the practice also after others were added or removed. */
  key: string;
  sectionLabel: string;
  time: string;
  title: string;
  /** At least one for a practice. */
  notes: SlideNote[];
  main?: Diagram;
}

export interface SectionHeading {
  label: string;
  /** Index of the section's first slide. */
  rowIndex: number;
}

export interface PhonePages {
  slides: SessionSlide[];
  headings: SectionHeading[];
  /** Whether to hide the section tabs, because no section has a name. */
  hideSections: boolean;
}

/** A clipboard's row, which is itself a drill or a user's own item. */
type LooseItem = Partial<IDrill> & Pick<Partial<CustomPracticeBean>, 'customPracticeId'>;

const CLIPBOARD = 'clipboard';

/**
 * Splits a plan into slides for the phone: general information, each practice, and the texts from
 * its end.
 */
export function phonePages(plan: SessionEntityBean): PhonePages {
  const slides: SessionSlide[] = [textSlide('heading')];
  const headings: SectionHeading[] = [{ label: 'Info', rowIndex: 0 }];
  const template = templateFor(plan);
  for (const { title = '', practices } of withoutDeleted(sectionsOf(plan))) {
    headings.push({ label: title, rowIndex: slides.length });
    slides.push(...withoutDeleted(practices).map((row) => practiceSlide(row, title, template)));
  }
  if (shownTemplate(plan) !== CLIPBOARD && shownTemplate(plan)) slides.push(textSlide('footer'));
  numberSameKeys(slides);
  return { slides, headings, hideSections: headings.slice(1).every(({ label }) => !label) };
}

/** Returns the plan's template. A plan without template and sections uses the simplest one. */
export function shownTemplate({ template, sections }: SessionEntityBean): string {
  return template || (sections?.length ? '' : 'simpleKVPortrait');
}

function textSlide(type: 'heading' | 'footer'): SessionSlide {
  return { type, key: type, sectionLabel: '', time: '', title: '', notes: [] };
}

/** Distinguishes rows that have no ids yet, and items that the plan has twice. */
function numberSameKeys(slides: SessionSlide[]): void {
  const counts = new Map<string, number>();
  for (const slide of slides) {
    const count = (counts.get(slide.key) ?? 0) + 1;
    counts.set(slide.key, count);
    slide.key += `/${count}`;
  }
}

function practiceSlide(
  row: SectionPracticeBean,
  section: string,
  template: PlanTemplate,
): SessionSlide {
  const { main, notes } = row.columns
    ? columnsOf(row, template)
    : looseItem(row as unknown as LooseItem);
  const shown = notes.length ? notes : [note('', '')];
  const { customPracticeId, practiceVariantId } = row as LooseItem;
  return {
    type: 'practiceRow',
    key: [row.sectionPracticeId, customPracticeId, practiceVariantId].join(),
    sectionLabel: section,
    time: hasTimeColumn(template) ? withUnit(htmlToText(row.duration).trim(), 'min') : '',
    title: row.title ?? '',
    notes: shown,
    main,
  };
}

/** Adds a unit to a bare number or range, such as "60" or "10-15". Other texts stay as they are. */
export function withUnit(text: string, unit: string): string {
  const plainText = htmlToText(text).trim();
  return /^\d+(\s*(-|–|to)\s*\d+)?$/.test(plainText) ? `${plainText} ${unit}` : text;
}

function note(heading: string, notes: string, diagrams: Diagram[] = []): SlideNote {
  return { heading, notes, diagrams };
}

/**
 * Takes a practice's first diagram as the slide's picture. Text blocks that are empty without it
 * are left out.
 */
function columnsOf({ columns }: SectionPracticeBean, { columnHeaders }: PlanTemplate) {
  const names = columnHeaders.columns.filter((one) => !isTimeColumn(one));
  let main: Diagram | undefined;
  const notes = (columns ?? []).flatMap((column, index) =>
    withoutDeleted(column.notes).flatMap(({ heading, notes: text, sessionPractices }) => {
      const diagrams = withoutDeleted(sessionPractices).map(diagramOf);
      main ??= diagrams.shift();
      // The heading of a kind, such as "*Rules", says nothing alone.
      const isHeaded = heading && !noteStyleOf(heading);
      if (!text && !diagrams.length && !isHeaded) return [];
      return { ...note(heading ?? '', text ?? '', diagrams), columnName: names[index]?.title };
    }),
  );
  return { main, notes };
}

function diagramOf(entry: Partial<SessionPracticeBean>): Diagram {
  const { practiceVariant, externalFile, externalFileType } = entry;
  const item = shownItem(entry);
  if (practiceVariant) return { drill: practiceVariant.practice as Partial<IDrill> as IDrill };
  if (item) return { item };
  return externalFileType === 'youtube' && externalFile ? { video: externalFile } : {};
}

function looseItem(row: LooseItem) {
  const { customPracticeId, practiceVariantId, coachingPoints } = row;
  const description = withoutMarker(row.description);
  const main = Number(customPracticeId)
    ? diagramOf({ customPractice: row as object as CustomPracticeBean })
    : practiceVariantId
      ? { drill: row as IDrill }
      : undefined;
  const notes = [
    ...(description ? [note('', description)] : []),
    ...(coachingPoints ? [note('*Coaching Points', coachingPoints)] : []),
  ];
  return { main, notes };
}

/** Size of the card with the texts. */
export type CardSize = 'normal' | 'shrunk' | 'expanded';

/** Width divided by height of the area for pictures above the card, and of the tallest picture. */
const CARD_RATIO = 300 / 200;
const TALLEST = 3 / 4;

/**
 * Returns width divided by height for showing a diagram whole, but at least `TALLEST`; `null` if its
 * size is unknown.
 */
export function ownShape({ drill, item }: Diagram): number | null {
  const { width, height } = item ?? drill ?? {};
  const shape = Number(width) / Number(height);
  return shape > 0 && shape < Infinity ? Math.max(TALLEST, shape) : null;
}

/** Returns the card's size after a tap on its handle. It can shrink below a tall picture. */
export function nextSize(size: CardSize, main: Diagram | undefined): CardSize {
  const shape = main && ownShape(main);
  if (size === 'normal' && shape && shape < CARD_RATIO) return 'shrunk';
  return size === 'expanded' ? 'normal' : 'expanded';
}

/** Returns the index of the section that a slide belongs to. */
export function sectionAt(headings: readonly SectionHeading[], slide: number): number {
  return headings.filter(({ rowIndex }) => rowIndex <= slide).length - 1;
}
