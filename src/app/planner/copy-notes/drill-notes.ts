import type { CustomPracticeBean } from '../../core/records/custom-practice';
import type { PracticeVariantBean } from '../../plan/practice-variant';
import type { SectionPracticeBean } from '../../plan/session-plan';

/** What comes into a plan: a drill of the library, or an item that somebody made. */
export type Attachment = PracticeVariantBean | CustomPracticeBean;

export type NoteKind = 'title' | 'setup' | 'description' | 'coaching points' | 'progression';

/** A text that an item brings along, as rich text. */
export interface DrillNote {
  kind: NoteKind;
  text: string;
}

/** A block of a row that a text can go to, by its places in the row's lists. */
export interface NoteSlot {
  blockName: string;
  col: number;
  note: number;
}

/** The texts that there are; an item of one's own has no setup and no progression. */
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
    description: practice?.practiceDetail?.description,
    'coaching points': detail?.coachingPoints,
    progression: detail?.progression,
  };
}

const itemTexts = ({ title, description, coachingPoints }: CustomPracticeBean) => ({
  title,
  description,
  'coaching points': coachingPoints,
});

/** Whether an item has more to copy than its name. */
export function hasNotes(item: Attachment): boolean {
  return notesOf(item).some(({ kind }) => kind === 'description' || kind === 'coaching points');
}

/** Every block that the row shows. */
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

/** Where a text goes unless the user chooses: what is read later stands in the second block. */
export function usualSlot(kind: NoteKind, slots: NoteSlot[]): NoteSlot | undefined {
  const isLater = kind === 'coaching points' || kind === 'progression';
  return (isLater && slots[1]) || slots[0];
}

/** Puts a text behind what is there: in a block, or in the row's title. */
export function copyNote({ kind, text }: DrillNote, row: SectionPracticeBean, to?: NoteSlot): void {
  if (kind === 'title') {
    Object.assign(row, { title: (row.title ?? '') + text, modified: true });
    return;
  }
  const block = to && row.columns?.[to.col]?.notes?.[to.note];
  if (block) Object.assign(block, { notes: (block.notes ?? '') + text, modified: true });
}
