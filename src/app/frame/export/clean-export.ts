/*
 * Converts exported drills or session plans to clean texts, without the markup and layout of the
 * older web site.
 */

/** Other fields are kept unchanged. */
export interface ExportedRecord {
  title?: string;
  description?: string;
  coachingPoints?: string;
  rating?: number;
  url?: string;
  type?: string;
  categoryName?: string;
  [field: string]: unknown;
}

export type ExportFormat = 'No' | 'Markdown' | 'CSV' | 'TEXT';

export interface ExportFile {
  name: string;
  type: string;
  content: string;
}

type Shuffle = <T>(list: T[]) => T[];

const END_OF_RECORD = '\n\n---\n\n';

/**
 * Returns the file to download, or nothing if the format is not supported. Exports of plans have
 * "session" in their `fileName`.
 */
export function cleanExport(
  fileName: string,
  json: string,
  format: ExportFormat,
  shuffle: Shuffle = inRandomOrder,
): ExportFile | undefined {
  const parsed: unknown = JSON.parse(json);
  const records = Array.isArray(parsed) ? (parsed as ExportedRecord[]) : [];
  if (!fileName.includes('session')) return cleanDrills(records, format);
  switch (format) {
    case 'Markdown': {
      const content = shuffle(records.map(planAsMarkdown)).join('');
      return { name: 'cleaned.md', type: 'text/markdown', content };
    }
    case 'CSV': {
      if (!records.length) return undefined;
      const content = jsonToCsv(records.map(withCleanTexts));
      return { name: 'cleaned.csv', type: 'text/csv', content };
    }
    case 'TEXT':
      return { name: 'cleaned.txt', type: 'text/plain', content: records.map(planAsText).join('') };
    case 'No': {
      const content = JSON.stringify(shuffle(records.map(shortPlan)));
      return { name: 'cleaned.json', type: 'application/json', content };
    }
  }
}

function cleanDrills(records: ExportedRecord[], format: ExportFormat): ExportFile | undefined {
  if (format === 'Markdown') return undefined;
  if (format === 'TEXT') {
    const content = records.map(drillAsText).join('');
    return { name: 'cleanedDrills.txt', type: 'text/plain', content };
  }
  const content = JSON.stringify(records.map(withCleanTexts));
  return { name: 'cleaned.json', type: 'application/json', content };
}

export function cleaned(text: string): string {
  return text
    .replace(/<\/?[^>]+(?:>|$)/g, '')
    .replace(/\r\n|\n|\r/g, '')
    .replaceAll('&nbsp;', '')
    .replace(/([^A-Z\s])([A-Z])/g, '$1 $2')
    .replace(/\s{2,}/g, ' ')
    .trimStart();
}

export function shortenStringToFirst2SentencesOr256Chars(text: string | undefined): string {
  if (!text) return '';
  const [first = '', second] = text.match(/[^.!?]+[.!?]+/g) ?? [];
  if (second && first.length + second.length > 200) return first + second;
  if (text.length <= 256) return text;
  const start = text.slice(0, 255);
  return `${text[255] === ' ' ? start : start.slice(0, Math.max(0, start.lastIndexOf(' ')))}...`;
}

/** The columns are the fields of the first record; values are written as JSON. */
export function jsonToCsv(records: ExportedRecord[]): string {
  const fields = Object.keys(records[0]);
  const rows = records.map((record) =>
    fields.map((field) => JSON.stringify(record[field]) ?? '').join(),
  );
  return [fields.join(), ...rows].map((row) => `${row}\n`).join('');
}

function withCleanTexts(record: ExportedRecord): ExportedRecord {
  const texts: ExportedRecord = {};
  for (const field of ['title', 'description', 'coachingPoints'] as const) {
    if (record[field]) texts[field] = cleaned(record[field]);
  }
  return { ...record, ...texts, type: 'practice' };
}

function shortDescription({ description = '' }: ExportedRecord): string {
  return shortenStringToFirst2SentencesOr256Chars(description.replaceAll('"', '**'));
}

function shortPlan(record: ExportedRecord): ExportedRecord {
  return {
    ...record,
    ...(record.description && { description: shortDescription(record) }),
    ...(record.rating && { rating: Math.round(record.rating) }),
    type: 'session plan',
  };
}

function planAsMarkdown(record: ExportedRecord): string {
  const { title, description, rating, url } = record;
  const blocks = [
    title && `# ${title}`,
    description && `#### Description`,
    description && shortDescription(record),
    description && '**Type:** Session Plan',
    `**Rating:** ${rating ? Math.round(rating) : 'No rating yet'}`,
    url && `[${title ?? ''}](${url})`,
    '---',
  ];
  return blocks.map((block) => (block ? `${block}\n\n` : '')).join('');
}

function planAsText(record: ExportedRecord): string {
  const { title, type, rating, url } = record;
  return asText([
    title && cleaned(title),
    shortDescription(record),
    `type: ${type || 'Session plan'}`,
    rating && `Rating: ${Math.round(rating)}`,
    url,
  ]);
}

function drillAsText(record: ExportedRecord): string {
  const { title, description, coachingPoints, type, rating, url, categoryName } = record;
  return asText([
    title && cleaned(title),
    description && cleaned(description),
    coachingPoints && cleaned(coachingPoints),
    `type: ${type || 'Practice'}`,
    rating && `Rating: ${Math.round(rating)}`,
    url,
    categoryName && `Category: ${categoryName}`,
  ]);
}

function asText(lines: (string | number | undefined)[]): string {
  return lines.map((line) => (line ? `${line}\n` : '')).join('') + END_OF_RECORD;
}

function inRandomOrder<T>(list: T[]): T[] {
  return list
    .map((item) => ({ item, order: Math.random() }))
    .sort((one, other) => one.order - other.order)
    .map(({ item }) => item);
}
