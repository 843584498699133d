import { type PlanField, TemplateCell, TemplateRow } from './plan-template';

export const LOGO = './assets/gfx/session/kestrovaLogoFromFigma.svg';

/** Folder with pictures of client organisations; layouts add the host from the settings. */
export const ORGANISATION_PICTURES = '/drills/i/v5/assets/img/planner/img/';

type Look = Partial<TemplateCell>;
/** A text of the plan, or the number of a header field; empty for a cell to fill in by hand. */
type Bound = PlanField | number | '';

export const row = (...columns: TemplateCell[]): TemplateRow => new TemplateRow(columns);

export const cell = (name: string, bound: Bound = '', look: Look = {}): TemplateCell =>
  new TemplateCell({ name, sessionVar: variable(bound), ...look });

/** A cell for several lines. */
export const text = (name: string, bound: Bound = '', look: Look = {}): TemplateCell =>
  cell(name, bound, { multiLine: true, ...look });

function variable(bound: Bound): string {
  return typeof bound === 'number' ? `headerFields[${bound}]` : bound;
}

/** Returns the cell's label in one line; a title or banner without a label gets a name. */
export const nameOf = ({ name, sessionVar }: Pick<TemplateCell, 'name' | 'sessionVar'>): string =>
  name.replaceAll('\n', ' ') || (sessionVar === 'title' ? 'Title' : 'Heading');

export const title = (look: Look = {}): TemplateCell =>
  cell('Title', 'title', {
    borders: false,
    fontSize: 16,
    fontWeight: 'bold',
    sideBySide: true,
    ...look,
  });

export const logo = (look: Look = {}): TemplateCell =>
  cell('', '', {
    borders: false,
    image: LOGO,
    imageWidth: 90,
    textAlign: 'right',
    width: 120,
    ...look,
  });

/** A heading that is the same in every plan. */
export const heading = (text: string, look: Look = {}): TemplateCell =>
  cell('', '', { sessionVar: text, borders: false, fontWeight: 'bold', ...look });

export const picture = (file: string, imageWidth: number, textAlign: TemplateCell['textAlign']) =>
  cell('', '', {
    borders: false,
    image: ORGANISATION_PICTURES + file,
    imageWidth,
    imageHeight: 64,
    textAlign,
  });
