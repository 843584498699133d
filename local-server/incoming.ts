/*
 * What people send as JSON, wherever it comes in. Other people's apps read it as it was sent, and so does
 * this server: a title that is no text, or a record that never ends, would stop them and not its sender.
 */

/** What is a text, a number or a list in every record that has it. Numbers may also be written as texts. */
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

/** A record of which this server reads nothing but these fields. */
export type Outside = Named<'text', string> & Named<'number', number> & Named<'list', Outside[]>;

const kinds = new Map(
  Object.entries(FIELDS).flatMap(([kind, names]) => names.map((name) => [name as string, kind])),
);

/** Records lie in lists in records; no real one is nearly as deep. */
const DEPTH = 100;

function isSound(value: unknown, name = '', depth = 0): boolean {
  const kind = value ? kinds.get(name) : undefined;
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

/** Fields that hold pictures, drawings and plans; all others hold words, which lists carry to everybody. */
const LARGE = /^(?:canvasJson|Comments|data|image\w*|planner|requestData|svgData)$/;
export const LONGEST = 100_000;

export const isTooLong = (fields: URLSearchParams): boolean =>
  [...fields].some(([name, value]) => value.length > LONGEST && !LARGE.test(name));

/** Whether a text is a picture as the app sends it: a PNG in Base64. */
export const isPng = (text?: string | null): text is string => !!text?.startsWith('iVBORw0KGgo');

export const isAddress = (text: string): boolean => /^[^\s@]+@[^\s@]+$/.test(text);

/** The record in a text; absent when it is broken, or holds what no record holds. */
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
