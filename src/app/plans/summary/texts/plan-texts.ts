import type { PlanSummary } from '../../published-plan';

export type TextName = 'title' | 'publicTitle' | 'purpose' | 'shortStory' | 'longStory';
export type PlanTexts = Record<TextName, string>;

export interface TextEntry {
  name: TextName;
  /** The label's text or translation key. */
  label: string;
  /** Whether it is a single line of plain text. All others are formatted. */
  isLine?: boolean;
  /** Time without typing after which the text is saved, in ms. */
  pause: number;
}

const SHORT = 3000;
const LONG = 10_000;

/** Key under which unsaved texts are kept on the device. */
export const draftKeyOf = ({ sessionEntityId }: PlanSummary): string =>
  `texts of plan ${sessionEntityId}`;

export const textsOf = (plan: PlanSummary): PlanTexts => ({
  title: plan.title ?? '',
  publicTitle: plan.publicTitle ?? '',
  purpose: plan.purpose ?? '',
  shortStory: plan.shortStory ?? '',
  longStory: plan.longStory ?? '',
});

/**
 * Returns the fields to edit. Library plans have a public title and a story instead of a title and
 * a purpose.
 */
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

/** Whether the editor for formatted text would lose a part of the markup. */
export const isTooRich = (markup = ''): boolean => /<(?:h[1-6]|table)\b/i.test(markup);

/** Returns the comments in stored markup, which tell the app how to show a plan. */
export const commentsIn = (markup = ''): string => (markup.match(/<!--.*?-->/gs) ?? []).join('');
