/**
 * The drawing surfaces of all sports. This file has no imports, so that the scripts that draw the
 * pitches and their previews can read it, too.
 */

/** One drawing surface; stored drawings refer to it by `name`. Lengths are in px at zoom 1. */
export interface CanvasLayout {
  /** Null for every sport. */
  sport: string | null;
  /** Unique within its sport. */
  name: string;
  /**
   * The label can repeat within a sport: Football's `fullPitchV` and `fullPitchV16` are both "Full
   * Pitch". Only `name` tells layouts of one sport apart, so never look one up by its title.
   */
  title: string;
  /** Address of the preview image on the main host; it shows the pitch upright. */
  icon: string | null;
  /**
   * Filled in by `layouts`: 2 for layouts of a sport, 3 for those of every sport. A row could
   * override it through its last element, but none does.
   */
  layoutColumns: number;
  /**
   * The stored value stays unscaled. `CanvasTemplate.getCanvasWidth` multiplies it by the zoom, so
   * 480 at a canvas scale of 1.21 gives 580.8.
   */
  canvasWidth: number;
  /**
   * Independent of the size of the pitch, so a low canvas shows just a part of it. Football's
   * `halfPitch` and `fullPitchV` place and scale the same pitch alike, but the first is 400 high
   * and the second 700.
   */
  canvasHeight: number;
  /** Clockwise rotation of the pitch around its upper left corner, in degrees. */
  angle: 0 | 90;
  /** Position of that corner. */
  top: number;
  /**
   * A pitch with angle 90 turns around this corner and then extends to the left of it, so the
   * value lies near or beyond the right edge of the canvas. Football's `fullPitchV` has 505 on a
   * canvas 480 wide: its height of 530 then runs from -25 to 505, which is 25 px beyond the canvas
   * on either side.
   */
  left: number;
  /** The side of the pitch, before rotation, whose length is `pitchScale`. */
  pitchScaleDirection: 'width' | 'height';
  /**
   * May be much longer than the canvas, to enlarge a part of the pitch: Cricket's `wicket` scales
   * the height to 2700 on a canvas 500 high, and its negative `top` and `left` move the wanted
   * part into view. These three values depend on each other, so change them together.
   */
  pitchScale: number;
  /** Size of equipment and end caps, in percent. */
  iconScale: number;
  /** Canvas width divided by the width of the pitch's own export area. */
  drawingScale: number;
  /**
   * Id of the pitch in `chalkFields`; null in the layouts for every sport. The spec compares both
   * sets of ids, so a new id here needs a pitch there, and a pitch that no layout uses fails the
   * test as well.
   */
  backgroundId: string | null;
  /**
   * Null unless the row adds `mouse` or `touch`. `getCanvasTemplates` doesn't filter by it, so
   * layouts of both kinds are candidates on every device.
   */
  touchDevice: boolean | null;
  /** New drawings can only use layouts of "2016"; the others are for stored drawings. */
  year?: '2016';
  /**
   * Hex colour, present only in rows that add `grass`, `blue` or `white`; code that reads it must
   * expect undefined.
   */
  fieldColour?: string;
  /**
   * Scale of end caps. Only two Hockey layouts set it, to 4; for the others `getLineScale` returns
   * the value that its caller passes, and it would do so for 0, too.
   */
  lineScale?: number;
}

/**
 * Canvas size; rotation and position of the pitch; its scaled side and length; icon and drawing
 * scale.
 */
type Numbers = [
  size: [width: number, height: number],
  position: [angle: 0 | 90, top: number, left: number],
  scale: [direction: 'width' | 'height', length: number],
  iconScale: number,
  drawingScale: number,
];
/**
 * One line of the tables below. The position in the tuple alone gives a number its meaning, and
 * the compiler can't notice two swapped numbers: the size is width before height, but the position
 * is top before left, and the icon scale comes before the drawing scale. The optional last element
 * can set or replace any field of the layout.
 */
type Row = [name: string, title: string, ...Numbers, more?: Partial<CanvasLayout>];

/**
 * Builds the layouts of one sport that share a pitch and a preview picture. A sport with several
 * pitches takes several calls, as Hockey does for outdoor and indoor, and the names must then
 * differ across all of these calls. Without a picture, `icon` is null. The result keeps the order
 * of the rows, on which the search by the beginning of a name relies.
 */
function layouts(
  sport: string | null,
  backgroundId: string | null,
  picture: string | null,
  rows: Row[],
): CanvasLayout[] {
  // `more` is spread last so that it wins over the shared values and the defaults. In Football's
  // `futsalV16` it replaces the `backgroundId` of the call with "futsal" and the null of
  // `touchDevice` with false, and adds the year. Spread any earlier, it would lose to the fields
  // set after it.
  return rows.map(([name, title, size, position, scale, iconScale, drawingScale, more]) => ({
    sport,
    name,
    title,
    icon: picture && `/drills/chalkBoard/img/${picture}.gif`,
    layoutColumns: sport ? 2 : 3,
    canvasWidth: size[0],
    canvasHeight: size[1],
    angle: position[0],
    top: position[1],
    left: position[2],
    pitchScaleDirection: scale[0],
    pitchScale: scale[1],
    iconScale,
    drawingScale,
    backgroundId,
    touchDevice: null,
    ...more,
  }));
}

/**
 * A constant of this name lets rows write the shorthand `year` beside other extras, as in `{
 * ...mouse, year }`. `CanvasTemplate.getYear` turns it into the number 2016 and reports 2015 for
 * layouts without it.
 */
const year = '2016';
/**
 * For rows whose only extra is the year. Without `as const`, the type of `year` would widen to
 * string, which `CanvasLayout` doesn't accept.
 */
const now = { year } as const;
/**
 * Layouts for mouse and for touch. Stored drawings contain the flag, but nothing reads it any more.
 */
const mouse = { touchDevice: false } as const;
/**
 * The rows with this flag are all wider than high and have no year. They are therefore left out
 * when the layouts of 2016 are listed, but can still be found by name.
 */
const touch = { touchDevice: true } as const;
/**
 * The colour objects are shared between rows. This is harmless because `layouts` copies their
 * fields into each new layout. A row that needs only the colour passes the object itself; others
 * spread it, as in `{ ...grass, year }`.
 */
const grass = { fieldColour: '#8DBF46' } as const;
const blue = { fieldColour: '#66C2FF' } as const;
const white = { fieldColour: '#FFFFFF' } as const;
/**
 * Replaces the preview that a row would otherwise share with the whole call. It adds the folder
 * "2012/" itself, whereas the `picture` argument of `layouts` has to contain it:
 * `old('footHalfPitch')` gives "/drills/chalkBoard/img/2012/footHalfPitch.gif".
 */
const old = (picture: string): Partial<CanvasLayout> => ({
  icon: `/drills/chalkBoard/img/2012/${picture}.gif`,
});

// prettier-ignore
const basketball = (sport: string): CanvasLayout[] => [
  ...layouts(sport, 'basketball_court', '2012/basketballCourt', [
    ['halfCourt', 'Half Court', [400, 354], [90, -30, 425], ['height', 450], 9, 1.333],
    ['fullCourtV', 'Full Pitch', [400, 708], [90, -30, 425], ['height', 450], 7, 1.333, mouse],
    ['fullCourtV16', 'Full Pitch', [400, 708], [90, -30, 425], ['height', 450], 7, 1.333, { ...mouse, year }],
    ['fullCourtH', 'Full Pitch', [708, 400], [0, -25, -30], ['height', 450], 4, 1.333, touch],
  ]),
  ...layouts(sport, 'basketball_fiba_court', '2012/basketballFIBACourt', [
    ['halfFIBACourt', 'Half FIBA Court', [400, 354], [90, -30, 425], ['height', 450], 9, 1.333],
    ['fullFIBACourtV', 'Full FIBA Pitch', [400, 708], [90, -30, 425], ['height', 450], 7, 1.333, mouse],
    ['fullFIBACourtV16', 'Full FIBA Pitch', [400, 708], [90, -30, 425], ['height', 450], 7, 1.333, { ...mouse, year }],
    ['fullFIBACourtH', 'Full FIBA Pitch', [708, 400], [0, -25, -30], ['height', 450], 4, 1.333, touch],
  ]),
];

// prettier-ignore
const tennis = (sport: string): CanvasLayout[] =>
  layouts(sport, 'tennis_court', '2012/tennisCourt', [
    ['halfCourt', 'Half Court', [450, 400], [90, 0, 450], ['width', 800], 7, 1.5],
    ['fullCourt', 'Full Court', [700, 400], [0, -33, -50], ['width', 800], 5, 1.8],
    ['fullCourtV16', 'Full Court', [800, 450], [0, 0, 0], ['width', 800], 5, 1.8, now],
  ]);

/** The order matters: a search by the beginning of a name returns the first match. */
// prettier-ignore
export const canvasTemplates: readonly CanvasLayout[] = [
  ...layouts(null, null, null, [
    ['basic300x200', 'Blank', [300, 200], [0, 100, 150], ['width', 300], 10, 1],
    ['basic300x20016', 'Blank', [300, 200], [0, 100, 150], ['width', 500], 8, 1],
    ['basic300x300', 'Blank', [300, 300], [0, 150, 150], ['width', 300], 10, 1],
    ['basic300x30016', 'Blank', [500, 500], [0, 150, 150], ['width', 500], 6, 1.2, now],
  ]),
  ...layouts('Australian Football', 'australian_football_pitch', '2012/australianFootballPitch', [
    ['fullPitch', 'Full Pitch', [520, 430], [0, 0, 0], ['height', 430], 4, 1.333, grass],
    ['fullPitchv16', 'Full Pitch', [520, 430], [0, 0, 0], ['height', 430], 4, 1.333, { ...grass, year }],
  ]),
  ...layouts('Badminton', 'badminton_court', '2012/badmintonCourt', [
    ['fullCourt', 'Full Court', [700, 400], [0, -25, -50], ['width', 800], 5, 1.8, blue],
    ['fullCourt16', 'Full Court', [800, 450], [0, 0, 0], ['width', 800], 5, 1.8, { ...blue, year }],
  ]),
  ...basketball('Basketball'),
  ...basketball('Wheelchair Basketball'),
  ...layouts('Cricket', 'cricket_pitch', '2012/cricketPitch', [
    ['wicket', 'Wicket', [300, 500], [0, -1100, -1120], ['height', 2700], 8, 1],
    ['fullPitch', 'Full Pitch', [560, 600], [0, 0, 0], ['height', 600], 3, 1.5],
    ['fullPitchV16', 'Full Pitch', [560, 600], [0, 0, 0], ['height', 600], 3, 1.5, { ...mouse, year }],
    ['fullPitchH', 'Full Pitch', [600, 560], [0, 0, 39], ['height', 560], 3, 1.5, touch],
  ]),
  ...layouts('Football', 'football_outdoor_field', '2012/footFullPitch', [
    ['halfPitch', 'Half Pitch', [480, 400], [90, -20, 505], ['height', 530], 4, 1.2, old('footHalfPitch')],
    ['fullPitchV', 'Full Pitch', [480, 700], [90, -20, 505], ['height', 530], 3, 1.2, mouse],
    ['fullPitchV16', 'Full Pitch', [480, 700], [90, -20, 505], ['height', 530], 3, 1.2, { ...mouse, year }],
    ['futsalV16', 'Futsal', [480, 760], [90, -30, 500], ['height', 530], 3, 1.2, { ...mouse, year, backgroundId: 'futsal' }],
    ['fullPitchH', 'Full Pitch', [700, 480], [0, 240, 350], ['height', 530], 2, 1.2, { ...touch, ...old('footFullPitchH') }],
  ]),
  ...layouts('GAA', 'gaaPitch', '2012/gaaPitch', [
    ['fullPitchV16', 'Pitch', [602, 876], [0, 0, 0], ['height', 850], 3, 1.2, { ...mouse, year }],
  ]),
  ...layouts('Handball', 'handball_court', '2012/handballCourt', [
    ['halfCourt', 'Half Court', [380, 360], [90, -10, 395], ['width', 740], 8, 1.333],
    ['fullCourtV', 'Full Court', [380, 720], [90, -10, 395], ['width', 740], 7, 1.333, mouse],
    ['fullCourtV16', 'Full Court', [380, 720], [90, -10, 395], ['width', 740], 7, 1.333, { ...mouse, year }],
    ['fullCourtH', 'Full Court', [720, 380], [0, -15, -10], ['width', 740], 4, 1.333, touch],
  ]),
  ...layouts('Hockey', 'hockey_outdoor_field', '2012/hockeyPitch', [
    ['dZone', 'D Zone', [400, 280], [90, 0, 536], ['height', 672], 5, 1, mouse],
    ['halfPitch', 'Half Pitch', [415, 330], [90, 0, 415], ['height', 420], 4, 1, mouse],
    ['fullPitchV', 'Full Pitch', [415, 650], [90, 0, 415], ['height', 420], 3, 1, mouse],
    ['fullPitchV16', 'Full Pitch', [415, 650], [90, 0, 415], ['height', 420], 3, 1, { ...mouse, year, lineScale: 4 }],
    ['fullPitchH', 'Full Pitch', [650, 415], [0, -2, 0], ['height', 420], 2, 1, touch],
    ['eighthPitchV', 'Eighth Pitch', [320, 300], [90, 0, 310], ['height', 588], 6, 1],
  ]),
  ...layouts('Hockey', 'hockey_indoor_field', '2012/hockeyIndoorPitch', [
    ['fullPitchIndoor', 'Indoor Pitch', [360, 680], [90, 0, 400], ['width', 680], 4, 2],
    ['fullPitchIndoor16', 'Indoor Pitch', [360, 680], [90, 0, 400], ['width', 680], 4, 2, { year, lineScale: 4 }],
    ['halfPitchIndoor', 'Indoor Half', [360, 345], [90, 0, 400], ['width', 680], 5, 2],
    ['dZoneIndoor', 'Indoor D Zone', [360, 260], [90, 0, 466], ['width', 884], 6, 2],
  ]),
  ...layouts('Ice Hockey', 'iceHockey_rink', 'iceHockeyRink', [
    ['fullRinkV', 'Full Rink', [350, 600], [90, -37, 365], ['height', 376], 7, 1.5, mouse],
    ['fullRinkV16', 'Full Rink', [350, 600], [90, -37, 365], ['height', 376], 7, 1.5, { ...mouse, year }],
    ['fullRinkH', 'Full Rink', [600, 350], [0, -13, -37], ['height', 376], 4, 1.5, touch],
    ['halfRink', 'Half Rink', [350, 310], [90, -37, 365], ['height', 376], 8, 1.5],
  ]),
  ...layouts('Korfball', 'korfball_court', '2012/korfballCourt', [
    ['fullCourt', 'Korfball Court', [600, 320], [0, -25, -30], ['width', 660], 4, 1.5, white],
    ['fullCourt16', 'Korfball Court', [600, 320], [0, -25, -30], ['width', 660], 4, 1.5, { ...white, year }],
    ['halfCourt', 'Korfball Half Court', [320, 320], [0, -25, -30], ['width', 660], 7, 1.5, white],
  ]),
  ...layouts('Lacrosse', 'lacrosse_field', '2012/lacrosseField', [
    ['fullPitch', 'Full Pitch', [525, 308], [0, -5, -5], ['height', 318], 3, 1.5],
  ]),
  ...layouts('Ultimate', 'ultimate_field', '2012/ultimateField', [
    ['field', 'Ultimate Field', [600, 400], [0, -15, -40], ['width', 680], 4, 2, grass],
    ['field16', 'Ultimate Field', [600, 400], [0, -15, -40], ['width', 680], 4, 2, { ...grass, year }],
  ]),
  ...layouts('Lacrosse', 'lacrosse_field', '2012/lacrosseField', [
    ['fullPitchV', 'Full Pitch Vertical', [308, 525], [90, -5, 313], ['height', 318], 4, 1.5],
    ['fullPitchV16', 'Full Pitch Vertical', [308, 525], [90, -5, 313], ['height', 318], 4, 1.5, now],
    ['halfPitch', 'Half Pitch', [308, 268], [90, -5, 313], ['height', 318], 5, 1.5],
    ['goalThird', 'Goal Third', [308, 260], [90, -7, 361], ['height', 413], 6, 1.5],
    ['goal', 'Goal', [300, 450], [0, 225, 675], ['height', 1000], 9, 1.5],
  ]),
  ...layouts('Netball', 'netball_court', '2012/netballCourt', [
    ['halfCourt', 'Half Court', [450, 350], [90, -25, 435], ['height', 420], 8, 1.5, mouse],
    ['fullCourtV', 'Full Court', [450, 700], [90, -25, 435], ['height', 420], 7, 1.5, mouse],
    ['fullCourtV16', 'Full Court', [450, 700], [90, -25, 435], ['height', 420], 7, 1.5, { ...mouse, year }],
    ['fullCourt', 'Full Pitch H', [700, 450], [0, 15, -25], ['height', 420], 4, 1.5, touch],
  ]),
  ...layouts('Rounders', 'rounders_pitch', '2012/roundersPitch', [
    ['fullPitch', 'Full Pitch', [600, 450], [0, -90, -80], ['width', 750], 4, 2],
    ['fullPitch16', 'Full Pitch', [600, 450], [0, -90, -80], ['width', 750], 4, 2, now],
    ['halfPitch', 'Half Pitch', [600, 300], [0, -240, -80], ['width', 750], 4, 2],
  ]),
  ...layouts('Rugby', 'rugby_outdoor_field', '2012/rugbyPitch', [
    ['halfPitch', 'Half Pitch', [580, 445], [90, -30, 580], ['height', 580], 4, 1.2],
    ['fullPitchV', 'Full Pitch', [580, 890], [90, -30, 580], ['height', 580], 3, 1.2, mouse],
    ['fullPitchV16', 'Full Pitch', [580, 890], [90, -30, 580], ['height', 580], 3, 1.2, { ...mouse, year }],
    ['fullPitchH', 'Full Pitch', [890, 580], [0, 0, -30], ['height', 580], 2, 1.2, touch],
  ]),
  ...layouts('Rugby League', 'rugbyLeague_outdoor_field', '2012/rugbyLeaguePitch', [
    ['halfPitch', 'Half Pitch', [500, 380], [90, -28, 500], ['height', 500], 5, 1.2],
    ['fullPitchV', 'Full Pitch', [500, 760], [90, -28, 500], ['height', 500], 4, 1.2, mouse],
    ['fullPitchV16', 'Full Pitch', [500, 760], [90, -28, 500], ['height', 500], 4, 1.2, { ...mouse, year }],
    ['fullPitchH', 'Full Pitch', [760, 500], [0, 0, -28], ['height', 500], 3, 1.2, touch],
  ]),
  ...layouts('Tee Ball', 'tee_ball_pitch', '2012/teeBallPitch', [
    ['fullPitch', 'Full Pitch', [500, 500], [0, 0, 0], ['width', 500], 4, 2],
    ['fullPitch16', 'Full Pitch', [600, 600], [0, 0, 0], ['width', 600], 4, 2, { ...grass, year }],
    ['bases', 'Bases', [500, 500], [0, -375, -225], ['width', 950], 7, 2],
  ]),
  ...tennis('Tennis'),
  ...tennis('Pickleball'),
  ...layouts('Volleyball', 'volleyball_court', '2012/volleyballCourt', [
    ['halfCourt', 'Half Court', [400, 312], [0, 0, 0], ['width', 400], 8, 1.5],
    ['fullCourtV', 'Full Court', [400, 625], [0, 0, 0], ['width', 400], 6, 1.5],
    ['fullCourtH', 'Full Court', [625, 400], [90, -1, 625], ['width', 400], 6, 1.5],
    ['fullCourtH16', 'Full Court', [625, 400], [90, -1, 625], ['width', 400], 6, 1.5, now],
  ]),
];
