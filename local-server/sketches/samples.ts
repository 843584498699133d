import { type DrawingName, storedDrawing } from '../chalkboard/sample-drawings.ts';
import { publicDrawings } from '../community/sample-drawings.ts';
import {
  attack,
  ball,
  cone,
  coneBox,
  defend,
  diagram,
  type Diagram,
  dribble,
  goal,
  keeper,
  pass,
  run,
  shot,
  zone,
} from '../pictures/diagram.ts';
import type { Sketch } from './sketch-record.ts';

const DAY = 86_400_000;
const COACH = 4101;
const COLLEAGUE = 4102;
/** Owner of the videos of the video site, whoever found them. */
export const HOUSE_ACCOUNT = 4100;

const HOCKEY = 1001;
const NETBALL = 1002;
const FOOTBALL = 1011;

const cornerRunners = diagram(
  'hockey-circle',
  keeper(60, 13),
  attack(33, 9),
  attack(62, 50),
  attack(78, 56),
  defend(66, 32),
  ball(33, 9),
  pass([33, 9], [62, 50]),
  run([78, 56], [74, 34], [68, 20]),
  run([33, 9], [42, 17], [50, 16]),
  shot([62, 50], [57, 10]),
);
const pressing = diagram(
  'hockey-half',
  attack(40, 60),
  attack(78, 58),
  defend(52, 44),
  defend(70, 42),
  ball(40, 60),
  pass([40, 60], [78, 58]),
  run([52, 44], [60, 52], [72, 56]),
  run([70, 42], [76, 50]),
);
const threeZones = diagram(
  'football-open',
  ...coneBox(10, 12, 100, 56),
  zone(10, 12, 33, 56),
  zone(77, 12, 33, 56),
  attack(22, 40),
  attack(60, 26),
  attack(96, 40),
  defend(54, 44),
  ball(22, 40),
  pass([22, 40], [60, 26]),
  pass([60, 26], [96, 40]),
  run([54, 44], [58, 32]),
);
const shootingSquare = diagram(
  'football-open',
  ...coneBox(34, 18, 52, 44),
  attack(34, 62),
  attack(86, 62),
  goal(60, 12),
  ball(34, 62),
  pass([34, 62], [86, 62]),
  shot([86, 62], [62, 14]),
);
const slalom = diagram(
  'hockey-open',
  attack(12, 40),
  ball(12, 40),
  ...[30, 48, 66, 84].map((x, index) => cone(x, index % 2 ? 50 : 30)),
  dribble([12, 40], [30, 24], [48, 56], [66, 24], [84, 56], [106, 40]),
);
const threeOnTwo = diagram(
  'hockey-half',
  keeper(60, 10),
  attack(36, 62),
  attack(60, 66),
  attack(84, 62),
  defend(50, 36),
  defend(70, 36),
  ball(60, 66),
  dribble([60, 66], [60, 48]),
  pass([60, 48], [84, 34]),
  run([84, 62], [84, 34]),
  run([36, 62], [40, 26]),
  shot([84, 34], [62, 8]),
);
const shootingCircle = diagram(
  'netball-third',
  attack(50, 34),
  attack(70, 46),
  defend(58, 30),
  ball(70, 46),
  pass([70, 46], [50, 34]),
  run([70, 46], [76, 28]),
);

/** Category of hockey under which drawings are filed. */
const DEFENDING = 100_105;

type Sample = Partial<Sketch> & Pick<Sketch, 'customType' | 'title'> & { daysAgo: number };

const drawn = (picture: Diagram, title: string, daysAgo: number, more: Partial<Sketch> = {}) => ({
  customType: 'CHLK' as const,
  title,
  daysAgo,
  diagram: picture,
  ...more,
});

/** A video of the video site. Its id occurs in three forms, which the samples all use. */
const video = (externalId: Sketch['externalId'], title: string, more: Partial<Sketch> = {}) => ({
  customType: 'CHLK' as const,
  title,
  daysAgo: 40,
  externalId,
  ...more,
});

const samples: Sample[] = [
  drawn(cornerRunners, 'Corner with two runners', 2, {
    description:
      '<p>Injector feeds the top of the circle. The slip runner leaves as soon as the ball is trapped and arrives at the post with the shot.</p><p>Change sides after five corners.</p>',
    coachingPoints:
      '<ul><li>Trap dead, then look up.</li><li>Run behind the defender, not at the ball.</li></ul>',
  }),
  drawn(pressing, 'Press from the front', 5, {
    privateContent: false,
    sportCategoryId: DEFENDING,
    description:
      '<p>The first player shows the way, the second closes the line. Nobody runs alone.</p>',
    coachingPoints: '<p>Call early, start together.</p>',
  }),
  drawn(threeZones, 'Three zones (from the old board)', 400, { sportCodeId: FOOTBALL }),
  drawn(shootingSquare, 'Pass, pass, shoot', 12, {
    sportCodeId: FOOTBALL,
    width: 500,
    height: 500,
  }),
  drawn(shootingCircle, 'Two in the shooting circle', 20, {
    sportCodeId: NETBALL,
    width: 400,
    height: 700,
    description: '<p>Upright, as the shooters see it.</p>',
  }),
  {
    customType: 'ANIM',
    title: 'Three against two, moving',
    daysAgo: 8,
    diagram: threeOnTwo,
    description:
      '<p>Draw one defender, play around the other. Passing early is the whole trick.</p>',
  },
  {
    customType: 'AWSU',
    title: 'Whiteboard after training',
    daysAgo: 1,
    diagram: slalom,
    width: 1200,
    height: 800,
    mimeType: 'image/png',
    externalFilePath: 'whiteboard.png',
  },
  {
    customType: 'AWSU',
    title: 'Give and go, filmed from the bench',
    daysAgo: 3,
    clip: 'hockey-give-and-go',
    width: 1280,
    height: 720,
    description: '<p>Watch when the second runner starts, and who is passing.</p>',
  },
  {
    customType: 'AWSU',
    title: 'Shooting from the phone',
    daysAgo: 6,
    clip: 'netball-shot',
    sportCodeId: NETBALL,
    width: 720,
    height: 1280,
  },
  video("{'youtube':'hK3gate7Run'}", 'Gates warm-up, full session'),
  video('{"youtube":"fB9rondo4v2"}', 'Rondo four against two', { sportCodeId: FOOTBALL }),
  video({ youtube: 'hK5drag1Flk' }, 'Drag flick in slow motion', {
    authorId: HOUSE_ACCOUNT,
    privateContent: false,
  }),
  // Older items have the address of their picture in `fileName`.
  drawn(slalom, 'Slalom relay', 900, { fileName: '/sketches/s600013/a.png', customType: 'CUST' }),
  drawn(pressing, 'Autosave 12', 0.2, {
    description: '<p>Press on the left side, then switch the play over the top.</p>',
  }),
  drawn(threeOnTwo, 'Counter after a lost corner', 9, {
    authorId: COLLEAGUE,
    privateContent: false,
    sportCategoryId: DEFENDING,
    description: '<p>Three leave at once, two cover. Ten seconds to the shot.</p>',
  }),
  drawn(threeZones, 'BUY CHEAP STICKS NOW', 4, { authorId: 4118, privateContent: false }),
];

/** A drawing in the format of the chalkboard. */
const stored = (name: DrawingName, title: string, more: Partial<Sample> = {}): Sample => {
  const document = storedDrawing(name);
  const { template } = document;
  return {
    customType: 'CHLK',
    title,
    daysAgo: 700,
    document: JSON.stringify(document),
    template: template ?? null,
    width: Number(template?.['actualWidth'] ?? 483),
    height: Number(template?.['actualHeight'] ?? 483),
    sessionFolderId: ARCHIVE,
    ...more,
  };
};

const [CORNERS, ARCHIVE, RECEIVED, CLUB] = [990_002, 990_004, 990_101, 990_103];
const pictures = [slalom, cornerRunners, pressing, threeOnTwo, shootingSquare, threeZones];

/** Drawings in folders: the coach's own, a long archive, and shared ones. */
const filed: Sample[] = [
  drawn(cornerRunners, 'Corner 1: straight shot', 31, { sessionFolderId: CORNERS }),
  drawn(cornerRunners, 'Corner 2: slip left', 30, { sessionFolderId: CORNERS }),
  drawn(slalom, 'Warm-up lanes', 25, { authorId: COLLEAGUE, sessionFolderId: RECEIVED }),
  drawn(pressing, 'How our club presses', 60, { authorId: COLLEAGUE, sessionFolderId: CLUB }),
  ...Array.from({ length: 60 }, (_, index) =>
    drawn(pictures[index % pictures.length], `Board ${index + 1}`, 45 + index * 5, {
      sessionFolderId: ARCHIVE,
      privateContent: index % 4 > 0 || index % pictures.length > 3,
      sportCodeId: index % pictures.length > 3 ? FOOTBALL : HOCKEY,
    }),
  ),
  stored('everything', 'Overlap with every line', { sportCodeId: FOOTBALL }),
  stored('coloured', 'Blue sheet without a pitch'),
  stored('fromPhone', 'Drawn on the phone', { sportCodeId: FOOTBALL }),
  stored('oldForms', 'From the first chalkboard', { daysAgo: 4000 }),
  // Both lack their template. The app knows that of the first one by its id.
  stored('withoutTemplate', 'Centre pass, mended', {
    customPracticeId: 3_586_783,
    sportCodeId: NETBALL,
  }),
  stored('withoutTemplate', 'Centre pass, template lost', { sportCodeId: NETBALL }),
];

/** Public drawings of all coaches. */
const shared = (now: number): Sample[] =>
  publicDrawings(now).map(({ category, modified, ...drawing }) => ({
    customType: 'CHLK',
    daysAgo: (now - modified) / DAY,
    privateContent: false,
    sportCategoryId: drawing.sportCodeId * 100 + category,
    ...drawing,
  }));

/** Id of the first sample. */
const FIRST_ID = 600_001;

export function sampleSketches(): Sketch[] {
  const now = Date.now();
  return [...samples, ...filed, ...shared(now)].map(({ daysAgo, ...sample }, index) => {
    const customPracticeId = sample.customPracticeId ?? FIRST_ID + index;
    const key = `s${customPracticeId}`;
    const authorId = sample.authorId ?? COACH;
    const { clip, customType, diagram: picture } = sample;
    const file = clip ? `${clip}.mp4` : sample.externalFilePath;
    const hasCanvas = customType === 'CHLK' && picture && !sample.title.includes('old board');
    return {
      customPracticeId,
      description: '',
      coachingPoints: '',
      sportCodeId: HOCKEY,
      sportCategoryId: -1,
      sessionFolderId: authorId + 100_000,
      authorId,
      userProfileId: -1,
      created: now - (daysAgo + 1) * DAY,
      modified: now - daysAgo * DAY,
      privateContent: true,
      poorQuality: false,
      width: 600,
      height: 400,
      key,
      externalId: '',
      mimeType: clip ? 'video/mp4' : '',
      transcodingStatus: clip ? '202' : '',
      svgSource: customType === 'ANIM' ? `/sketches/${key}/animation.svg` : '',
      template: hasCanvas ? { name: 'Sample', isNew: false } : null,
      ...sample,
      externalFilePath: file ? `/upload/users/${authorId}/${key}/${file}` : '',
    };
  });
}
