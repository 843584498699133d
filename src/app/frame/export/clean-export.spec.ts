import { describe, expect, it } from 'vitest';
import {
  cleaned,
  cleanExport,
  type ExportFormat,
  shortenStringToFirst2SentencesOr256Chars,
} from './clean-export';

it.each([
  ['<p>One\r\ntwo</p>&nbsp; three ', 'Onetwo three '],
  ['  lowUPPER 2Be NOW', 'low UPPER 2 Be NOW'],
  ['open <end', 'open '],
])('cleans "%s"', (text, clean) => {
  expect(cleaned(text)).toBe(clean);
});

const sentence = (length: number) => `${'a'.repeat(length - 1)}.`;
it.each([
  ['nothing', undefined, ''],
  ['256 characters', `${'ab '.repeat(85)}a`, `${'ab '.repeat(85)}a`],
  ['257 characters', `${'ab '.repeat(85)}ab`, `${'ab '.repeat(84)}ab...`],
  ['a blank after the cut', `${'a'.repeat(255)} b`, `${'a'.repeat(255)}...`],
  ['no blank at all', 'a'.repeat(300), '...'],
  [
    'two long sentences',
    sentence(120) + sentence(90) + sentence(790),
    sentence(120) + sentence(90),
  ],
])('shortens %s', (_, text, short) => {
  expect(shortenStringToFirst2SentencesOr256Chars(text)).toBe(short);
});

describe('an export', () => {
  const records = [
    { title: '<b>Press</b>', description: 'Say "go"', rating: 3.5, url: 'https://a.test', id: 7 },
    { title: 'Rondo', rating: 0, coachingPoints: '<i>Scan</i>', categoryName: 'Passing', id: null },
  ];
  const clean = (file: string, format: ExportFormat) =>
    cleanExport(file, JSON.stringify(records), format, (list) => list.reverse());

  it('of plans becomes Markdown', () => {
    expect(clean('my-sessions.json', 'Markdown')).toEqual({
      name: 'cleaned.md',
      type: 'text/markdown',
      content:
        '# Rondo\n\n**Rating:** No rating yet\n\n---\n\n' +
        '# <b>Press</b>\n\n#### Description\n\nSay **go**\n\n**Type:** Session Plan\n\n' +
        '**Rating:** 4\n\n[<b>Press</b>](https://a.test)\n\n---\n\n',
    });
  });

  it('of plans becomes a CSV table with the columns of its first record', () => {
    expect(clean('sessions', 'CSV')?.content).toBe(
      'title,description,rating,url,id,type\n' +
        '"Press","Say \\"go\\"",3.5,"https://a.test",7,"practice"\n' +
        '"Rondo",,0,,null,"practice"\n',
    );
    expect(cleanExport('sessions', '[]', 'CSV')).toBeUndefined();
  });

  it('of plans becomes plain text, or JSON with short descriptions', () => {
    expect(clean('session.json', 'TEXT')?.content).toBe(
      'Press\nSay **go**\ntype: Session plan\nRating: 4\nhttps://a.test\n\n\n---\n\n' +
        'Rondo\ntype: Session plan\n\n\n---\n\n',
    );
    expect(JSON.parse(clean('session.json', 'No')?.content ?? '')).toMatchObject([
      { title: 'Rondo', rating: 0, type: 'session plan' },
      { title: '<b>Press</b>', description: 'Say **go**', rating: 4, type: 'session plan' },
    ]);
  });

  it('is one of drills if its name lacks "session", and becomes plain text or JSON', () => {
    expect(clean('Session.json', 'TEXT')).toMatchObject({
      name: 'cleanedDrills.txt',
      content:
        'Press\nSay "go"\ntype: Practice\nRating: 4\nhttps://a.test\n\n\n---\n\n' +
        'Rondo\nScan\ntype: Practice\nCategory: Passing\n\n\n---\n\n',
    });
    for (const format of ['No', 'CSV'] as const) {
      const file = clean('drills.json', format);
      expect(file?.name).toBe('cleaned.json');
      expect(JSON.parse(file?.content ?? '')).toMatchObject([
        { title: 'Press', rating: 3.5, type: 'practice' },
        { title: 'Rondo', coachingPoints: 'Scan', type: 'practice' },
      ]);
    }
    expect(clean('drills.json', 'Markdown')).toBeUndefined();
    expect(cleanExport('drills', '{}', 'No')?.content).toBe('[]');
  });
});
