import { getFieldValue, headerFieldNumber } from '../../plan/layout/cell-rows';
import { templateFor } from '../../plan/layout/page-layout';
import type { SessionEntityBean } from '../../plan/session-plan';
import {
  PLAN_FIELDS,
  type TemplateCell,
  type TemplateRow,
} from '../../plan/templates/plan-template';
import { nameOf } from '../../plan/templates/template-cells';
import { shownTemplate, withUnit } from './session-slides';

/** A text of the plan, with or without a caption. */
export interface InfoBlock {
  caption?: string;
  /** Rich text. */
  text: string;
}

export interface InfoCard {
  /** A coloured bar; the plan sets its text and colour. */
  band?: { text: string; colour: string };
  title?: string;
  /** Topic and place on the left, date and time on the right. */
  about?: { heading: string; place: string; date: string; more: string };
  blocks: InfoBlock[];
}

const value = ({ headerFields }: SessionEntityBean, index: number): string | undefined =>
  headerFields?.[index]?.value;

const filled = (...blocks: [caption: string, text: string | undefined][]): InfoBlock[] =>
  blocks.flatMap(([caption, text]) => (text ? { caption, text } : []));

/** Returns the texts of a template's cells, in the order of the page. */
function cellBlocks(plan: SessionEntityBean, ...areas: { rows: TemplateRow[] }[]): InfoBlock[] {
  const cells = areas.flatMap(({ rows }) => rows.flatMap(({ columns }) => columns));
  const isText = ({ sessionVar, printDisplay }: TemplateCell) =>
    printDisplay &&
    (headerFieldNumber(sessionVar) !== undefined ||
      (sessionVar !== 'title' && PLAN_FIELDS.some((field) => field === sessionVar)));
  return filled(
    ...cells
      .filter(isText)
      .map((cell): [string, string] => [nameOf(cell), getFieldValue(plan, cell)]),
  );
}

const END: InfoCard = { title: 'END', blocks: [] };

/** Returns the plan's general information, for the first card. */
export function infoCard(plan: SessionEntityBean): InfoCard {
  const { title = '', purpose, equipment } = plan;
  const template = shownTemplate(plan);
  const bare = (...texts: (string | undefined)[]) => texts.map((text) => ({ text: text ?? '' }));
  switch (template) {
    case 'clipboard':
      return { title, blocks: [] };
    case 'fenkBlankLandscape2016': {
      const [text, colour] = [value(plan, 0), value(plan, 1)];
      const band = text !== undefined && colour !== undefined ? { text, colour } : undefined;
      return { band, title, blocks: bare(value(plan, 2), equipment, purpose) };
    }
    case 'fenkBlankLandscape':
      return { title, blocks: bare(value(plan, 0), equipment, purpose) };
    case 'standardKVLandscape':
    case 'problemKVLandscape': {
      const goals: [string, string | undefined] = ['Personal Coaching Goals', value(plan, 3)];
      const blocks = filled(['Session Goals', purpose], goals, ['Equipment', equipment]);
      return { title, about: aboutOf(plan), blocks };
    }
    case 'simpleKVPortrait': {
      const blocks = filled(['Purpose', purpose], ['Equipment', equipment]);
      return { title, about: aboutOf(plan), blocks };
    }
    default:
      return { title, blocks: cellBlocks(plan, templateFor(plan).header) };
  }
}

function aboutOf(plan: SessionEntityBean) {
  return {
    heading: value(plan, 2) ?? '',
    place: [withUnit(value(plan, 0) ?? '', 'min'), plan.venue].filter(Boolean).join(' - '),
    date: plan.publishedSessionUrl ? '' : (plan.date ?? ''),
    more: withUnit(textOrNothing(value(plan, 1)), 'players'),
  };
}

/**
 * Returns '' for a text without letters or digits: plans without a time have only the dash between
 * start and end.
 */
const textOrNothing = (text = ''): string =>
  /[\p{L}\p{N}]/u.test(text.replace(/<[^<>]*>|&\w+;/g, '')) ? text : '';

/** Returns the texts from the end of the plan, for the last card. */
export function footerCard(plan: SessionEntityBean): InfoCard {
  const [fourth, fifth] = [value(plan, 4), value(plan, 5)];
  const present = (caption: string, text: string | undefined) =>
    text === undefined ? [] : [{ caption, text }];
  const review = (index: number) => [{ caption: 'Lesson Review', text: value(plan, index) ?? '' }];
  switch (shownTemplate(plan)) {
    case 'simpleKVPortrait':
      return END;
    case 'standardKVLandscape':
      return { blocks: [...present('Other Comments', fourth), ...filled(['Evaluation', fifth])] };
    case 'problemKVLandscape':
      return { blocks: [...present('Other Comments', fourth), ...present('Evaluation', fifth)] };
    case 'fenkBlankLandscape2016':
      return { blocks: review(3) };
    case 'fenkBlankLandscape':
      return { blocks: review(1) };
    default: {
      const { footer, evaluation } = templateFor(plan);
      const blocks = cellBlocks(plan, footer, evaluation);
      return blocks.length ? { blocks } : END;
    }
  }
}
