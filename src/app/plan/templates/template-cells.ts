import { TemplateCell, TemplateRow } from './plan-template';

export const LOGO = './assets/gfx/session/kestrovaLogoFromFigma.svg';

/** A client organisation's pictures; the layouts put the host of the setting in front. */
export const ORGANISATION_PICTURES = '/drills/i/v5/assets/img/planner/img/';

type Look = Partial<TemplateCell>;

export const row = (...columns: TemplateCell[]): TemplateRow => new TemplateRow(columns);

/** A labelled cell bound to one of the plan's fields. */
export const cell = (name: string, sessionVar = '', look: Look = {}): TemplateCell =>
  new TemplateCell({ name, sessionVar, ...look });

/** A labelled cell of several lines, bound to a field, or to a header field by its number. */
export const text = (name: string, bound: string | number = '', look: Look = {}): TemplateCell =>
  cell(name, headerField(bound), { multiLine: true, ...look });

/** The same on a single line. */
export const line = (name: string, bound: string | number = '', look: Look = {}): TemplateCell =>
  cell(name, headerField(bound), look);

function headerField(bound: string | number): string {
  return typeof bound === 'number' ? `headerFields[${bound}]` : bound;
}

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
export const heading = (words: string, look: Look = {}): TemplateCell =>
  cell('', words, { borders: false, fontWeight: 'bold', ...look });

export const picture = (file: string, imageWidth: number, textAlign: TemplateCell['textAlign']) =>
  cell('', '', {
    borders: false,
    image: ORGANISATION_PICTURES + file,
    imageWidth,
    imageHeight: 64,
    textAlign,
  });
