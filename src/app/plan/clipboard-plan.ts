import { withoutMarker } from '../item/description/described-item';
import { keepLines } from '../ui/texts';
import { withoutDeleted } from './plan-edits';
import {
  PracticeColumnBean,
  PracticeNoteBean,
  SectionPracticeBean,
  type SessionEntityBean,
  type SessionPracticeBean,
  SessionSectionBean,
} from './session-plan';

/** Returns the plan's sections; a clipboard gets one section with a row for each diagram. */
export function sectionsOf(plan: SessionEntityBean): SessionSectionBean[] {
  return plan.sections?.length ? plan.sections : [sectionOfClipboard(plan.sessionPractices)];
}

function sectionOfClipboard(entries: SessionPracticeBean[] | undefined): SessionSectionBean {
  const practices = withoutDeleted(entries).map((entry, orderIndex) => {
    entry.modified = true;
    const { title, notes } = textsOf(entry);
    const block = { heading: '', notes, sessionPractices: [entry], modified: true };
    const column = {
      heading: '',
      notes: [Object.assign(new PracticeNoteBean(), block, { sessionPracticeCount: 1 })],
      modified: true,
    };
    const columns = [Object.assign(new PracticeColumnBean(), column)];
    const row = { title, duration: '', columns, orderIndex, modified: true };
    return Object.assign(new SectionPracticeBean(), row);
  });
  return Object.assign(new SessionSectionBean(), { title: '', practices });
}

function textsOf({ practiceVariant, customPractice }: SessionPracticeBean) {
  const detail = practiceVariant?.practice?.practiceDetail;
  return {
    title: (practiceVariant ? detail?.practiceName : customPractice?.title) ?? '',
    notes: notesOf(
      practiceVariant ? detail?.description : customPractice?.description,
      practiceVariant
        ? practiceVariant.practiceVariantDetail?.coachingPoints
        : customPractice?.coachingPoints,
    ),
  };
}

function notesOf(description = '', coachingPoints = ''): string {
  const [first, second] = [withoutMarker(description ?? '') ?? '', coachingPoints ?? ''].map(
    (text) => keepLines(text.trim()),
  );
  return (
    (first && `<strong>Description</strong><br />${first}`) +
    (second && `<br /><br /><strong>Coaching Points</strong><br />${second}`)
  );
}

/** Returns a copy of a clipboard, laid out as a plan. */
export function toPlan(clipboard: SessionEntityBean): SessionEntityBean {
  const plan = structuredClone(clipboard);
  plan.sections = sectionsOf(plan);
  return plan;
}
