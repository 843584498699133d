/*
 * Checks JSON sent by users. Other users' apps and this server read it later, so a title that isn't
 * a text or a record nested without end would break them, not the sender.
 */

/**
 * Fields that must be a text, a number or a list wherever they occur. Numbers may also be sent as
 * texts.
 */
const FIELDS = {
  text: [
    ...(['title', 'publicTitle', 'purpose', 'shortStory', 'longStory', 'description'] as const),
    ...(['method', 'uuid', 'userHash', 'userQuery', 'about', 'name', 'category', 'club'] as const),
    ...(['externalFilePath', 'resourceLocation', 'networkName', 'additionalInstructions'] as const),
  ],
  number: [
    ...(['userAccountId', 'sessionEntityId', 'customPracticeId', 'practiceVariantId'] as const),
    ...(['sessionFolderId', 'attributeId', 'interestId', 'sportCodeId', 'networkId'] as const),
  ],
  list: [
    ...(['sections', 'practices', 'columns', 'sessionPractices', 'headerFields'] as const),
    ...(['userSportInterests', 'tool_outputs', 'drillIds', 'chalkBoardIds', 'sessionIds'] as const),
  ],
};

type Named<Kind extends keyof typeof FIELDS, Value> = {
  [Name in (typeof FIELDS)[Kind][number]]?: Value;
};

/** A record from outside; only the checked fields can be read. */
export type Outside = Named<'text', string> & Named<'number', number> & Named<'list', Outside[]>;

const kinds = new Map(
  Object.entries(FIELDS).flatMap(([kind, names]) => names.map((name) => [name as string, kind])),
);

/** Deepest nesting allowed; real records are far flatter. */
const DEPTH = 100;

function isSound(value: unknown, name = '', depth = 0): boolean {
  const kind = value === null ? undefined : kinds.get(name);
  if (kind === 'text' && typeof value !== 'string') return false;
  if (kind === 'number' && (typeof value === 'object' || isNaN(Number(value)))) return false;
  const isList = Array.isArray(value);
  if (kind === 'list' && (!isList || value.includes(null))) return false;
  if (typeof value !== 'object' || !value) return true;
  return (
    depth < DEPTH &&
    Object.entries(value).every(([field, one]) => isSound(one, isList ? '' : field, depth + 1))
  );
}

export const LONGEST = 100_000;

/**
 * Most characters of each field for a picture, a drawing or plan, or a long text. Add new ones here,
 * or the server refuses them as soon as they are long.
 */
const LIMITS: [names: RegExp, limit: number][] = [
  [/^image/, Infinity],
  [/^(?:canvasJson|Comments|data|planner|svgData)$/, 5_000_000],
  [/^(?:answer|coachingPoints|comment|description|fmMessage|profileStatus)$/, LONGEST],
  [/^(?:longStory|purpose|requestData|shortStory|userDetails)$/, LONGEST],
];

/**
 * Most characters of all other fields together, such as ids and search terms. The app sends most of
 * them in addresses, which Node limits to the same length.
 */
const ALL_OTHERS = 16_384;

export function isTooLong(fields: URLSearchParams): boolean {
  const limitOf = (name: string) => LIMITS.find(([names]) => names.test(name))?.[1];
  const others = [...fields].filter(([name]) => !limitOf(name));
  const isOver = ([name, value]: [string, string]) => value.length > (limitOf(name) ?? ALL_OTHERS);
  return others.join().length > ALL_OTHERS || [...fields].some(isOver);
}

/** Whether a text is a PNG in Base64, as the app sends pictures. */
export const isPng = (text?: string | null): text is string => !!text?.startsWith('iVBORw0KGgo');

export const isEmail = (text: string): boolean => /^[^\s@]+@[^\s@]+$/.test(text);

/** Parses a record. Returns undefined if the text is malformed or a field has the wrong type. */
export function readRecord<T extends object = Outside>(
  text: string | null | undefined,
): T | undefined {
  try {
    const value = JSON.parse(text ?? '');
    const isRecord = value && typeof value === 'object' && !Array.isArray(value);
    return isRecord && isSound(value) ? value : undefined;
  } catch {
    return undefined;
  }
}
