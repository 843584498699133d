import type { SessionEntityBean } from './session-plan';

const IDS = ['sessionSectionId', 'sectionPracticeId', 'practiceColumnId', 'practiceNoteId'];
const LISTS = ['sections', 'practices', 'columns', 'notes'];
const TEXTS = ['title', 'date', 'venue', 'equipment', 'purpose', 'duration', 'heading', 'notes'];

type Texts = Record<string, unknown>;

/**
 * A save sends every text of a plan, also those that somebody else has written since it was opened.
 * Gives the plan their texts wherever it still has the ones that were opened.
 */
export function takeOver(
  plan: SessionEntityBean,
  opened: SessionEntityBean,
  theirs: SessionEntityBean,
): void {
  const [before, now] = [recordsIn(opened), recordsIn(theirs)];
  for (const [key, record] of recordsIn(plan)) {
    const [old, other] = [before.get(key), now.get(key)];
    if (!old || !other) continue;
    for (const text of TEXTS) {
      if (typeof other[text] === 'string' && (record[text] ?? '') === (old[text] ?? '')) {
        record[text] = other[text];
      }
    }
  }
  const fields = (plan.headerFields ??= []);
  theirs.headerFields?.forEach((field, index) => {
    const [own, old] = [fields[index]?.value ?? '', opened.headerFields?.[index]?.value ?? ''];
    if (own === old) fields[index] = { ...field };
  });
}

/** The plan and all that stands in it, by kind and id: records may have moved. */
function recordsIn(plan: SessionEntityBean): Map<string, Texts> {
  const found = new Map<string, Texts>([['plan', plan as unknown as Texts]]);
  const visit = (record: Texts, level: number) => {
    // The innermost "notes" are a text.
    if (level === LISTS.length) return;
    for (const child of (record[LISTS[level]] ?? []) as Texts[]) {
      const id = Number(child?.[IDS[level]]);
      if (id > 0) found.set(`${IDS[level]} ${id}`, child);
      if (child) visit(child, level + 1);
    }
  };
  visit(plan as unknown as Texts, 0);
  return found;
}
