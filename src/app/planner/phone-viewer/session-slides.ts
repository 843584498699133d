import type { CustomPracticeBean } from '../../core/records/custom-practice';
import type { IDrill } from '../../core/records/drill';
import { sectionsOf } from '../../plan/clipboard-plan';
import { shownItem } from '../../plan/diagram-picture';
import { live } from '../../plan/plan-edits';
import type {
  PracticeNoteBean,
  SectionPracticeBean,
  SessionEntityBean,
  SessionPracticeBean,
} from '../../plan/session-plan';

/** What a diagram shows: one of the three, or nothing that is known. */
export interface Diagram {
  drill?: IDrill;
  item?: CustomPracticeBean;
  /** The id of a film of the video site. */
  film?: string;
}

export interface SlideNote {
  heading: string;
  /** Rich text. */
  notes: string;
  /** Without the one that is shown above the texts. */
  diagrams: Diagram[];
}

/** One place of the plan: a picture, and the card of texts that belongs to it. */
export interface SessionSlide {
  type: 'heading' | 'practiceRow' | 'footer';
  sectionLabel: string;
  title: string;
  /** A practice has at least one. */
  notes: SlideNote[];
  main?: Diagram;
}

export interface SectionHeading {
  label: string;
  /** The slide with which it begins. */
  rowIndex: number;
}

export interface PhonePages {
  slides: SessionSlide[];
  headings: SectionHeading[];
  /** No section has a name, so there is nothing to choose between. */
  hideSections: boolean;
}

/** A clipboard's drills and items stand in its rows themselves. */
type LooseItem = Partial<IDrill> & Pick<Partial<CustomPracticeBean>, 'customPracticeId'>;

const CLIPBOARD = 'clipboard';

/** A plan as a phone shows it: its information, each practice, and what its page ends with. */
export function phonePages(plan: SessionEntityBean): PhonePages {
  const slides: SessionSlide[] = [textSlide('heading')];
  const headings: SectionHeading[] = [{ label: 'Info', rowIndex: 0 }];
  for (const { title = '', practices } of live(sectionsOf(plan))) {
    headings.push({ label: title, rowIndex: slides.length });
    slides.push(...live(practices).map((row) => practiceSlide(row, title)));
  }
  if (shownTemplate(plan) !== CLIPBOARD && shownTemplate(plan)) slides.push(textSlide('footer'));
  return { slides, headings, hideSections: headings.slice(1).every(({ label }) => !label) };
}

/** Loose diagrams are laid out as the simplest plan. */
export function shownTemplate({ template, sections }: SessionEntityBean): string {
  return template || (sections?.length ? '' : 'simpleKVPortrait');
}

function textSlide(type: 'heading' | 'footer'): SessionSlide {
  return { type, sectionLabel: '', title: '', notes: [] };
}

function practiceSlide(row: SectionPracticeBean, sectionLabel: string): SessionSlide {
  const { main, notes } = row.columns ? columnsOf(row) : looseItem(row as unknown as LooseItem);
  const shown = notes.length ? notes : [note('', '')];
  return { type: 'practiceRow', sectionLabel, title: row.title ?? '', notes: shown, main };
}

function note(heading: string, notes: string, diagrams: Diagram[] = []): SlideNote {
  return { heading, notes, diagrams };
}

/** The first diagram of a practice is its picture; blocks that then have nothing left are not listed. */
function columnsOf({ columns }: SectionPracticeBean) {
  let main: Diagram | undefined;
  const notes: SlideNote[] = [];
  for (const block of (columns ?? []).flatMap((column): PracticeNoteBean[] => live(column.notes))) {
    const diagrams = live(block.sessionPractices).map(diagramOf);
    const isFirst = !main && diagrams.length > 0;
    if (isFirst) main = diagrams.shift();
    if (block.notes || (isFirst && diagrams.length)) {
      notes.push(note(block.heading ?? '', block.notes ?? '', diagrams));
    }
  }
  return { main, notes };
}

function diagramOf(entry: Partial<SessionPracticeBean>): Diagram {
  const { practiceVariant, externalFile, externalFileType } = entry;
  const item = shownItem(entry);
  if (practiceVariant) return { drill: practiceVariant.practice as Partial<IDrill> as IDrill };
  if (item) return { item };
  return externalFileType === 'youtube' && externalFile ? { film: externalFile } : {};
}

function looseItem(row: LooseItem) {
  const { customPracticeId, practiceVariantId, description, coachingPoints } = row;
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

/** How much of the screen a card of texts takes. */
export type CardSize = 'normal' | 'shrunk' | 'expanded';

/** In px; under a higher picture the card can also make way. */
const TALL = 200;

/** The size after a tap on the card's grip. */
export function nextSize(size: CardSize, main: Diagram | undefined): CardSize {
  const height = (main?.item ?? main?.drill)?.height ?? 0;
  if (size === 'normal' && Number(height) > TALL) return 'shrunk';
  return size === 'expanded' ? 'normal' : 'expanded';
}

/** The last section that has begun by a slide. */
export function sectionAt(headings: readonly SectionHeading[], slide: number): number {
  return headings.filter(({ rowIndex }) => rowIndex <= slide).length - 1;
}
