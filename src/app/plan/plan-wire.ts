import { dropNulls } from '../core/json-parser.service';
import { readJson } from '../core/read-json';
import type {
  PracticeColumnBean,
  PracticeNoteBean,
  SectionPracticeBean,
  SessionEntityBean,
  SessionPracticeBean,
} from './session-plan';

/**
 * Prepares a diagram for a save. The server stores only a drill's id and sends its texts back, so
 * they are left out. A diagram without content is flagged for deletion.
 */
export function prepareEntry(entry: SessionPracticeBean): SessionPracticeBean {
  const { tidyDescription: _tidy, calcScale: _scale, row: _row, newKey: _key, ...rest } = entry;
  const sent = structuredClone(rest) as SessionPracticeBean;
  const { customPractice, practiceVariant } = sent;
  sent.customPractice ??= null;
  sent.externalFile ??= null;
  sent.externalFileType ??= null;
  if (typeof sent.adjustment !== 'string') {
    sent.adjustment = sent.adjustment ? JSON.stringify(sent.adjustment) : '';
  }
  if (customPractice && !customPractice.customPracticeId) {
    Object.assign(sent, { customPractice: null, deleted: true, modified: true });
  } else if (practiceVariant) {
    if (practiceVariant.description) {
      Object.assign(practiceVariant, { description: '', coachingPoints: '', title: '' });
    }
    practiceVariant.ratings = [];
    const { practice, practiceVariantDetail } = practiceVariant;
    if (practice?.practiceDetail) practice.practiceDetail.description = '';
    const emptied = { coachingPoints: '', introduction: '', progression: '' };
    if (practiceVariantDetail) Object.assign(practiceVariantDetail, emptied);
  } else if (!customPractice && sent.externalFile === 'null') {
    Object.assign(sent, { deleted: true, modified: true });
  }
  return sent;
}

/**
 * Returns a copy of the plan, prepared for a save. `noDuration` replaces a missing duration of a
 * row: null if the planner is minimised.
 */
export function preparePlan(
  plan: SessionEntityBean,
  noDuration: '' | null = '',
): SessionEntityBean {
  const notes = (list: PracticeNoteBean[] | undefined) =>
    list?.map((note) => ({
      ...note,
      newKey: undefined,
      heading: note.heading ?? '',
      sessionPractices: note.sessionPractices?.filter(Boolean).map(prepareEntry),
    }));
  const columns = (list: PracticeColumnBean[] | undefined) =>
    list?.map((column) => ({
      ...column,
      newKey: undefined,
      heading: column.heading ?? '',
      notes: notes(column.notes),
    }));
  const rows = (list: SectionPracticeBean[] | undefined) =>
    list?.map((row) => ({
      ...row,
      newKey: undefined,
      duration: row.duration ?? noDuration,
      columns: columns(row.columns),
    }));
  return {
    ...plan,
    sections: plan.sections?.map((section) => ({
      ...section,
      newKey: undefined,
      practices: rows(section.practices),
    })),
  };
}

/** Returns the saved plan in a reply; nothing if the save was refused or the reply is no plan. */
export function readSavedPlan(reply: unknown): SessionEntityBean | undefined {
  const record = typeof reply === 'string' ? readJson(reply) : reply;
  const isPlan = typeof (record as SessionEntityBean | null)?.sessionEntityId === 'number';
  if (!isPlan) return undefined;
  dropNulls(record);
  return record as SessionEntityBean;
}
