import type { CustomPracticeBean } from '../../core/records/custom-practice';
import { withoutMarker } from '../../item/description/described-item';
import type { PracticeVariantBean } from '../../plan/practice-variant';
import type { SectionPracticeBean } from '../../plan/session-plan';
import { keepLines } from '../../ui/texts';

/** What can be added to a plan: a drill from the library or a user's own item. */
export type Attachment = PracticeVariantBean | CustomPracticeBean;

export type NoteKind = 'title' | 'setup' | 'description' | 'coaching points' | 'progression';

/** A text of a drill or item, as rich text. */
export interface DrillNote {
  kind: NoteKind;
  text: string;
}

/** A block of a practice that a text can be copied to, with its column and position. */
export interface NoteSlot {
  blockName: string;
  col: number;
  note: number;
}

/** Returns the texts that are not empty. Users' own items have no setup and no progression. */
export function notesOf(item: Attachment): DrillNote[] {
  const texts = 'practiceVariantId' in item ? drillTexts(item) : itemTexts(item);
  return (Object.entries(texts) as [NoteKind, string | undefined][]).flatMap(([kind, text]) =>
    text ? { kind, text } : [],
  );
}

function drillTexts({ practice, practiceVariantDetail: detail }: PracticeVariantBean) {
  return {
    title: practice?.practiceDetail?.practiceName,
    setup: detail?.setup,
    description: withoutMarker(practice?.practiceDetail?.description),
    'coaching points': detail?.coachingPoints,
    progression: detail?.progression,
  };
}

const itemTexts = ({ title, description, coachingPoints }: CustomPracticeBean) => ({
  title,
  description: withoutMarker(description),
  'coaching points': coachingPoints,
});

/** Whether the item has texts worth copying besides its title. */
export function hasNotes(item: Attachment): boolean {
  return notesOf(item).some(({ kind }) => kind === 'description' || kind === 'coaching points');
}

/** Returns all blocks of the practice that are not deleted. */
export function slotsOf(row: SectionPracticeBean): NoteSlot[] {
  return (row.columns ?? []).flatMap((column, col) => {
    let shown = 0;
    return (column.notes ?? []).flatMap((block, note) => {
      if (!block || block.deleted) return [];
      const name = block.heading?.replace(/^\*/, '') || `Block ${shown + 1}`;
      shown++;
      return { blockName: `${name}, Column ${col + 1}`, col, note };
    });
  });
}

/**
 * Returns the suggested block for a text: the second for coaching points and progression, otherwise
 * the first.
 */
export function usualSlot(kind: NoteKind, slots: NoteSlot[]): NoteSlot | undefined {
  const isLater = kind === 'coaching points' || kind === 'progression';
  return (isLater && slots[1]) || slots[0];
}

/** Appends a text to a block, or to the practice's title. */
export function copyNote({ kind, text }: DrillNote, row: SectionPracticeBean, to?: NoteSlot): void {
  if (kind === 'title') {
    Object.assign(row, { title: `${row.title ?? ''} ${text}`.trim(), modified: true });
    return;
  }
  const block = to && row.columns?.[to.col]?.notes?.[to.note];
  if (block) Object.assign(block, { notes: joined(block.notes ?? '', text), modified: true });
}

/** Begins the second text on a new line. Paragraphs and lists do so by themselves. */
function joined(...texts: [before: string, text: string]): string {
  const [before, text] = texts.map(keepLines);
  const isApart = !before || /<\/(p|ul|ol)>\s*$/.test(before) || /^\s*<(p|ul|ol)\b/.test(text);
  return isApart ? before + text : `${before}<br>${text}`;
}
