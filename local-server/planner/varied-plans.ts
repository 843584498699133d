import type { PlanRecord } from './plan-record.ts';

/*
 * Plans for trying every template, every kind of block and every kind of diagram. They belong to an
 * account of their own; the main sample coach may edit them.
 */

type NewRecord = (id: string, orderIndex: number, more: object) => PlanRecord;

const HOCKEY = 1001;
const FIRST_ID = 100_170;
const HOUR = 3_600_000;

const STYLES =
  'Coaching Points,Progression,Discussion,Teach,Rationale,Recap,Rules,Coaching Tips,Notes';

/** Templates that can only be printed, with the number of their columns. */
const PRINT_ONLY: [template: string, columns: number][] = [
  ['problemKVLandscape', 2],
  ['jolmLevel1Landscape2010', 2],
  ['Col4KVLandscapeTime', 4],
  ['Col4KVLandscape', 4],
];

/** Items made by users. */
const ITEMS = { drawing: 600_001, animation: 600_006, picture: 600_007, video: 600_010 };

export function variedPlans(record: NewRecord, drillIds: number[]): PlanRecord[] {
  const diagram = (content: object) => ({ title: '', adjustment: '', ...content });
  const drill = (index: number) =>
    diagram({ practiceVariant: { practiceVariantId: drillIds[index % drillIds.length] } });
  const item = (customPracticeId: number) => diagram({ customPractice: { customPracticeId } });
  const video = diagram({ externalFile: 'hK3gate7Run', externalFileType: 'youtube' });

  const block = (heading: string, notes: string, diagrams: object[] = []) => ({
    heading,
    notes: notes && `<p>${notes}</p>`,
    sessionPracticeCount: diagrams.length,
    sessionPractices: diagrams.map((one, at) => record('sessionPracticeId', at, one)),
  });
  const row = (title: string, duration: string, ...columns: object[][]) => ({
    title,
    duration,
    columns: columns.map((blocks, at) =>
      record('practiceColumnId', at, {
        heading: '',
        notes: blocks.map((one, index) => record('practiceNoteId', index, one)),
      }),
    ),
  });
  const section = (title: string, ...rows: object[]) => ({
    title,
    practices: rows.map((one, at) => record('sectionPracticeId', at, one)),
  });
  const headerFields = (...values: string[]) =>
    values.map((value, at) => record('id', at, { value, title: '' }));

  const plans: [title: string, template: string, sections: object[], more?: object][] = [
    [
      'Every kind of diagram',
      'simpleKVPortrait',
      [
        section(
          '',
          row('From the library', '10', [block('', 'A drill of the library.', [drill(0)])]),
          row('Own items', '15', [
            block('', 'A drawing.', [item(ITEMS.drawing)]),
            block('', 'An animation.', [item(ITEMS.animation)]),
            block('', 'An uploaded picture.', [item(ITEMS.picture)]),
          ]),
          row('Videos', '5', [block('', 'Kept, and by its address.', [item(ITEMS.video), video])]),
          row('Four at once', '20', [
            block('', 'Too many for a printed block.', [1, 2, 3, 4].map(drill)),
          ]),
        ),
      ],
    ],
    [
      'Every kind of heading',
      'standardKVLandscape',
      [
        section(
          'Warm-up and Technique',
          ...['A', 'B', 'C'].map((letter) =>
            row(`Row ${letter}`, '5', [block('', `Text ${letter}`)], [block('', '')]),
          ),
        ),
        section(
          'The Main Part',
          row(
            'All of them',
            '30',
            STYLES.split(',').map((style) => block(`*${style}`, `What ${style} are for.`)),
            [block('A free heading', 'Anything.'), block('*Foo', 'Of no known kind.')],
          ),
        ),
        section('Cool-down', row('', '', [block('', '')], [block('', '')])),
      ],
      { headerFields: headerFields('60 minutes', '14', 'Level 2', 'Speak less', 'Rain', 'Fine') },
    ],
    [
      'Evaluated session',
      'jolmLevel2Landscape2010',
      [
        section(
          '',
          row('Passing', '20', [block('', 'Pairs.', [drill(5)])], [block('', 'Eyes up.')]),
        ),
      ],
      { headerFields: headerFields('18:30', '7') },
    ],
    [
      'Lesson: sending and receiving',
      'lessonPlanLandscape',
      [
        section(
          'Starter',
          row('Two columns', '', [block('', 'Wide.', [drill(6)])], [block('', 'Narrow.')]),
          row('Three columns', '', ...['One', 'Two', 'Three'].map((text) => [block('', text)])),
        ),
      ],
      { headerFields: headerFields('Year 5', '3 of 6', '45 minutes') },
    ],
    ...['standardKVPortrait', 'fenkBlankLandscape', 'fenkBlankLandscape2016'].map(
      (template): [string, string, object[]] => [
        `Template ${template}`,
        template,
        [
          section(
            'Skills',
            row('Dribbling', '10', [block('', 'Slalom.', [drill(7)])], [block('', 'Soft hands.')]),
          ),
        ],
      ],
    ),
    [
      'A whole season',
      'standardKVLandscape',
      [
        section(
          'All practices',
          ...Array.from({ length: 40 }, (_, at) =>
            row(
              `Practice ${at + 1}`,
              '10',
              [block('', LONG_TEXT, [drill(at), ...(at % 2 ? [drill(at + 40)] : [])])],
              [block('*Coaching Points', LONG_TEXT)],
            ),
          ),
        ),
      ],
    ],
    ...PRINT_ONLY.map(([template, columns]): [string, string, object[], object] => [
      `Printed as ${template}`,
      template,
      [
        section(
          'Skills',
          row(
            'Dribbling',
            '10 mins',
            [block('*Rules', 'Slalom.', [drill(7)])],
            ...Array.from({ length: columns - 1 }, () => [block('', LONG_TEXT)]),
          ),
          row('A long story', '15', [block('', LONG_TEXT.repeat(60))], [block('', 'Short.')]),
        ),
      ],
      { headerFields: headerFields('18:30', '3', 'Beginners', 'U12', 'Two', 'Bibs', 'Beginners') },
    ]),
  ];
  return plans.map(([title, template, sections, more], index) => ({
    ...PRIVATE,
    sessionEntityId: FIRST_ID + index,
    title,
    template,
    modifiedMillis: Date.now() - (300 + index) * HOUR,
    headerFields: [],
    sections: sections.map((one, at) => record('sessionSectionId', at, one)),
    ...more,
  }));
}

const LONG_TEXT =
  'Start slowly and speed up once the ball runs cleanly. Change sides after two minutes. Whoever loses the ball defends at once.';

const TRIALS = 4124;

const PRIVATE: PlanRecord = {
  sportCodeId: HOCKEY,
  ownerId: TRIALS,
  authorId: TRIALS,
  sessionFolderId: TRIALS + 100_000,
  editors: [4101],
  viewers: [],
  sessionType: 2010,
  pricingTier: -1,
  openToPublic: false,
  isPublished: 'UNCHECKED',
  publicTitle: '',
  publishId: '',
  publishedDate: '',
  publishedSessionUrl: '',
  directory: '',
  movieScale: 0,
  date: '',
  venue: '',
  equipment: '',
  purpose: '',
  rating: 0,
  ratingCount: 0,
  sessionPractices: [],
};
