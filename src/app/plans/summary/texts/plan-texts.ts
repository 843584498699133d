import type { PlanSummary } from '../../published-plan';

export type TextName = 'title' | 'publicTitle' | 'purpose' | 'shortStory' | 'longStory';
export type PlanTexts = Record<TextName, string>;

export interface TextEntry {
  name: TextName;
  /** A text, or the key of one. */
  label: string;
  isLine?: boolean;
  /** Ms without a change after which it is saved. */
  pause: number;
}

const SHORT = 3000;
const LONG = 10_000;

/** Under which words that the server has not taken are kept. */
export const placeOfTexts = ({ sessionEntityId }: PlanSummary): string =>
  `texts of plan ${sessionEntityId}`;

export const textsOf = (plan: PlanSummary): PlanTexts => ({
  title: plan.title ?? '',
  publicTitle: plan.publicTitle ?? '',
  purpose: plan.purpose ?? '',
  shortStory: plan.shortStory ?? '',
  longStory: plan.longStory ?? '',
});

/** Plans of the library have a story in place of a purpose, and a title for everybody. */
export function textEntries({ longStory, shortStory }: Partial<PlanTexts>): TextEntry[] {
  const entries: TextEntry[] = shortStory
    ? [
        { name: 'publicTitle', label: 'Public Title', isLine: true, pause: LONG },
        { name: 'shortStory', label: 'Short Story', pause: LONG },
      ]
    : [
        { name: 'title', label: 'clipboard.noTitle', isLine: true, pause: SHORT },
        { name: 'purpose', label: 'Purpose', pause: SHORT },
      ];
  return longStory
    ? [...entries, { name: 'longStory', label: 'Long Story', pause: LONG }]
    : entries;
}
