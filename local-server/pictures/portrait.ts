/*
 * Draws a head and shoulders as SVG by stacking flat shapes from tables of skin tones, hair,
 * clothes and backgrounds. An account id is first looked up among fixed looks, and otherwise
 * turned into a look by arithmetic on the id; a caller can also pass a look directly. The look's
 * keys then select paths and colours, which are painted from back to front and cropped slightly at
 * the edges. Nothing is stored or random, so the same input gives the same picture.
 */
import { colour, svg } from './svg.ts';

/** Portraits in flat colours on a square of 120 units, to be cropped to a circle. */

export interface Look {
  /**
   * A key instead of a colour, because one skin needs three matching tones.
   */
  skin: keyof typeof skins;
  /**
   * Also covers headwear: `scarf` replaces the hair colour and hides the ears, and `cap` has no
   * hair paths but is drawn in the colour of the shirt.
   */
  hair: keyof typeof hairStyles;
  /**
   * With a scarf or cap this only shows in the brows and the beard.
   */
  hairColour: keyof typeof hairColours;
  kit: keyof typeof kits;
  /** Main colour of the clothes. */
  shirt: string;
  /**
   * A colour value, not a key of `grounds`; it fills the whole square.
   */
  ground: string;
  beard?: 'stubble' | 'full';
  glasses?: boolean;
  earrings?: boolean;
}

/** Skin colour, its shade, and the lips. */
const skins = {
  fair: ['#f6d3bd', '#e9b89c', '#c9705f'],
  rosy: ['#f2c3a6', '#e0a586', '#bf6354'],
  olive: ['#dfab82', '#c98f66', '#a9574a'],
  tan: ['#c98d5f', '#b07447', '#93483c'],
  brown: ['#9a6340', '#7f4e30', '#6d2f2a'],
  deep: ['#6f452d', '#583522', '#4c2220'],
} as const;

const hairColours = {
  black: '#26211f',
  brown: '#5a3a26',
  chestnut: '#80492a',
  ginger: '#c0622a',
  blond: '#dcb05e',
  grey: '#a7a9ad',
  white: '#e4e4e4',
} as const;

/**
 * Front hair shared by `ponytail` and `bun`, which differ only in the shape behind the head. A
 * change here alters both.
 */
const swept =
  'M36.5 52C33 28 45 16 60 16C75 16 87 28 83.5 52C82 40 75 31.5 60 31.5C45 31.5 38 40 36.5 52Z';

/** What is drawn behind the head and in front of it. */
const hairStyles = {
  short: [
    '',
    'M36.5 53C32 30 42 17 56 16C72 11 88 22 83.5 53C82 45 80.5 41 77 37C65 39 53 36 46 31C42 37 38 44 36.5 53Z',
  ],
  parted: [
    '',
    'M36.5 53C31 33 40 18 57 16.5C77 12 88 29 83.5 53C82 44 79 39 74 35C64 36 56 33 50 27C48 36 39 41 36.5 53Z',
  ],
  quiff: [
    '',
    'M36.5 51C34 34 37 27 43 24C40 14 58 9 68 13C80 14 87 27 83.5 51C82 42 80 37 76 33C66 34 55 33 46 31C41 36 38 42 36.5 51Z',
  ],
  buzz: [
    '',
    'M37 49C35 31 46 20 60 20C74 20 85 31 83 49C81 39 76 32.5 60 32.5C44 32.5 39 39 37 49Z',
  ],
  curls: [
    '',
    'M37 52C33 50 31 42 35 38C31 31 37 23 43 24C44 16 54 13 59 17C65 11 76 15 77 22C85 21 90 30 85 37C90 42 88 50 83 52C82 44 80 40 76 37C71 39 67 37 65 34C60 38 54 38 51 34C47 38 43 38 42 38C39 42 38 46 37 52Z',
  ],
  afro: [
    'M60 5C82 5 98 20 98 41C98 60 88 72 78 74H42C32 72 22 60 22 41C22 20 38 5 60 5Z',
    'M36.5 54C32 32 44 18 60 18C76 18 88 32 83.5 54C82 42 74 34 60 34C46 34 38 42 36.5 54Z',
  ],
  bob: [
    'M60 13C80 13 91 26 91 46C91 60 93 70 89 79C84 84 77 82 74 80H46C43 82 36 84 31 79C27 70 29 60 29 46C29 26 40 13 60 13Z',
    'M36 56C33 32 44 19 60 19C76 19 87 32 84 56C80 49 76 42 73 34C63 42 48 44 41 43C38 47 37 51 36 56Z',
  ],
  long: [
    'M60 13C81 13 92 28 91 48C90 66 96 86 95 108H25C24 86 30 66 29 48C28 28 39 13 60 13Z',
    'M36 60C32 34 44 18 60 18C76 18 88 34 84 60C82 48 74 38 61 29C52 40 39 47 36 60Z',
  ],
  wavy: [
    'M60 12C82 11 95 27 91 45C97 52 90 60 94 67C99 76 92 84 94 92C90 102 78 98 74 94H46C42 98 30 102 26 92C28 84 21 76 26 67C30 60 23 52 29 45C25 27 38 11 60 12Z',
    'M36 58C32 34 43 18 58 18C77 16 88 34 84 58C82 47 79 41 74 36C62 38 54 34 49 28C47 39 39 46 36 58Z',
  ],
  ponytail: [
    'M80 26C96 20 106 34 101 50C98 62 103 72 98 82C93 88 87 82 88 74C89 62 84 54 82 44Z',
    swept,
  ],
  bun: ['M60 1A12.5 12.5 0 1 1 59.9 1Z', swept],
  braids: [
    'M38 46C26 58 31 72 27 84C26 92 34 96 37 89C42 74 38 62 44 54ZM82 46C94 58 89 72 93 84C94 92 86 96 83 89C78 74 82 62 76 54Z',
    'M36.5 55C33 30 45 16 60 16C75 16 87 30 83.5 55C82 43 74 35 61.5 28L60 17L58.5 28C46 35 38 43 36.5 55Z',
  ],
  bald: [
    '',
    'M36.5 56C34 50 34 43 37 38C39 43 38.5 50 38 56ZM83.5 56C86 50 86 43 83 38C81 43 81.5 50 82 56Z',
  ],
  scarf: [
    'M60 9C84 9 95 27 93 50C92 70 95 86 90 104H30C25 86 28 70 27 50C25 27 36 9 60 9Z',
    'M33 58C28 28 42 12 60 12C78 12 92 28 87 58C87 76 76 92 60 92C44 92 33 76 33 58ZM39 53C38 68 47 82 60 82C73 82 82 68 81 53C81 38 73 29 60 29C47 29 39 38 39 53Z',
  ],
  cap: ['', ''],
} as const;

/** Collars and other details on the shirt. */
const kits = {
  // The collar has the same colour as the shirt below it, so only the white outline sets it apart.
  polo: (main: string) =>
    `<path d="M47 90L60 104L73 90L79 95L67 111L60 104L53 111L41 95Z" fill="${main}" stroke="#fff" stroke-width="1.8" stroke-linejoin="round"/>`,
  crew: () =>
    `<path d="M44.5 93C50 103 70 103 75.5 93" fill="none" stroke="#fff" stroke-width="3.2"/>`,
  // `main` draws a thin line inside the white collar, so that the neckline stays visible on it.
  track: (main: string) =>
    `<path d="M45 89L44 99L60 108L76 99L75 89L60 103Z" fill="#fff"/><path d="M60 104V122" stroke="#fff" stroke-width="2"/><path d="M25 104L33 122M95 104L87 122" stroke="#fff" stroke-width="3"/><path d="M48 92L60 103L72 92" fill="none" stroke="${main}" stroke-width="1.5"/>`,
  hoodie: () =>
    `<path d="M39 96C42 108 52 112 60 112C68 112 78 108 81 96L75 90C72 100 66 103 60 103C54 103 48 100 45 90Z" fill="#fff" opacity=".28"/><path d="M53 108V118M67 108V118" stroke="#fff" stroke-width="1.8" stroke-linecap="round"/>`,
  hoops: () =>
    `<path d="M19 109H101M15 118H105" stroke="#fff" stroke-width="4.5" opacity=".9"/><path d="M47 91L60 102L73 91" fill="none" stroke="#fff" stroke-width="3.5"/>`,
} as const;

/**
 * The order counts, because `lookOf` picks from these values by position.
 */
const grounds = {
  blue: '#cfe6f2',
  sun: '#fde3b8',
  leaf: '#cfe8d2',
  rose: '#f5d5d0',
  sky: '#bfe0ea',
  stone: '#dadce2',
};

const { brand, brandDeep, action, good, bad, panel } = colour;

/** Portraits of the sample users, by account id. */
const known: Record<number, Look> = {
  4101: { skin: 'rosy', hair: 'short', hairColour: 'brown', kit: 'polo', shirt: brandDeep, ground: grounds.sun, beard: 'stubble' },
  4102: { skin: 'tan', hair: 'ponytail', hairColour: 'black', kit: 'track', shirt: action, ground: grounds.blue, earrings: true },
  4103: { skin: 'fair', hair: 'curls', hairColour: 'blond', kit: 'crew', shirt: good, ground: grounds.stone },
  4104: { skin: 'fair', hair: 'bob', hairColour: 'grey', kit: 'polo', shirt: panel, ground: grounds.sky, glasses: true },
  4106: { skin: 'olive', hair: 'scarf', hairColour: 'black', kit: 'crew', shirt: bad, ground: grounds.leaf },
  4111: { skin: 'fair', hair: 'quiff', hairColour: 'blond', kit: 'hoodie', shirt: panel, ground: grounds.leaf, beard: 'full' },
  4112: { skin: 'tan', hair: 'long', hairColour: 'black', kit: 'crew', shirt: '#7c62ab', ground: grounds.rose, earrings: true },
  4113: { skin: 'rosy', hair: 'parted', hairColour: 'ginger', kit: 'hoops', shirt: bad, ground: grounds.sky, beard: 'full' },
  4114: { skin: 'fair', hair: 'wavy', hairColour: 'ginger', kit: 'polo', shirt: good, ground: grounds.stone },
  4115: { skin: 'deep', hair: 'buzz', hairColour: 'black', kit: 'track', shirt: bad, ground: grounds.sun, beard: 'stubble' },
  4116: { skin: 'fair', hair: 'braids', hairColour: 'blond', kit: 'polo', shirt: action, ground: grounds.blue },
  4117: { skin: 'olive', hair: 'curls', hairColour: 'black', kit: 'polo', shirt: brand, ground: grounds.rose, glasses: true },
  4118: { skin: 'brown', hair: 'afro', hairColour: 'black', kit: 'crew', shirt: good, ground: grounds.sun, earrings: true },
}; // prettier-ignore

function pick<T>(list: readonly T[], seed: number): T {
  // Needs a whole seed of at least 0 and a list that isn't empty, or the index finds nothing. The
  // result depends on the length and order of the list, so adding or moving an entry in a table
  // changes the portraits of accounts outside `known`.
  return list[seed % list.length];
}

/** Makes up a portrait for other accounts, always the same one for an id. */
function lookOf(id: number): Look {
  // `Math.imul` keeps the low 32 bits, which an ordinary product of this size would lose to
  // rounding. `>>> 0` then makes the result unsigned, because a negative seed would give negative
  // indexes in `pick`. The remainder leaves a seed from 0 to 1000002.
  const seed = (Math.imul(id ^ 0x5bd1e995, 0x9e3779b1) >>> 0) % 1_000_003;
  // Chosen before the rest because the beard depends on it. Seed 100 gives 100 % 15 = 10, which is
  // `bun`.
  const hair = pick(Object.keys(hairStyles) as Look['hair'][], seed);
  // Each list uses the seed shifted by a different amount. Without that, skin, shirt and ground,
  // with six entries each, would always get the same index. Seed 100 gives 100 >> 3 = 12 and so
  // skin 0, `fair`, and 100 >> 5 = 3, `ginger`. It also gets glasses, as a multiple of 5. Seed 33
  // gives `buzz` and, being odd, stubble. Full beards and earrings come only from looks written by
  // hand.
  return {
    skin: pick(Object.keys(skins) as Look['skin'][], seed >> 3),
    hair,
    hairColour: pick(Object.keys(hairColours) as Look['hairColour'][], seed >> 5),
    kit: pick(Object.keys(kits) as Look['kit'][], seed >> 7),
    shirt: pick([brandDeep, action, good, bad, panel, '#7c62ab'], seed >> 9),
    ground: pick(Object.values(grounds), seed >> 11),
    glasses: seed % 5 === 0,
    beard:
      ['short', 'buzz', 'bald', 'quiff', 'cap'].includes(hair) && seed % 2 ? 'stubble' : undefined,
  };
}

/** Draws the portrait of an account, or of a given look. */
export function drawPortrait(of: number | Look): string {
  // Account 4103 has an entry in `known`; 4105 has none and gets a look from `lookOf`. A look that
  // is passed in skips both.
  const look = typeof of === 'number' ? (known[of] ?? lookOf(of)) : of;
  const [skin, shade, lips] = skins[look.skin];
  // For a scarf this is the colour of the cloth, so the real hair colour has to be read from the
  // look again below.
  const hair = look.hair === 'scarf' ? brandDeep : hairColours[look.hairColour];
  // An empty path means that there is no such layer. The front path of `scarf` has an outer and an
  // inner outline, and the even-odd fill below leaves the inner one open for the face.
  const [behind, over] = hairStyles[look.hair];
  const ink = colour.ink;
  // Also the colour of the beard. White and grey hair get a darker grey here, so that the brows
  // stand out from a pale face; under a scarf the brows keep the plain hair colour.
  const brow =
    look.hair === 'scarf'
      ? hairColours[look.hairColour]
      : look.hairColour === 'white' || look.hairColour === 'grey'
        ? '#85878c'
        : hair;
  // The order is the order of painting. The back hair comes first, the shirt covers the end of the
  // neck, and the head covers the inner halves of the ears. The beard must come before the mouth,
  // or a full one would hide it. Front hair lies over the brows, and glasses and earrings lie on
  // top. Conditional parts may be an empty string, `false` or `undefined`.
  const parts = [
    `<rect width="120" height="120" fill="${look.ground}"/>`,
    behind &&
      `<path d="${behind}" fill="${hair}"/>${look.hair === 'scarf' ? '' : `<path d="${behind}" fill="${ink}" opacity=".16"/>`}`,
    // Neck and shoulders
    `<path d="M50 72H70V92C70 100 50 100 50 92Z" fill="${shade}"/>`,
    `<path d="M12 122C14 102 28 97 47 91C51 100 69 100 73 91C92 97 106 102 108 122Z" fill="${look.shirt}"/>`,
    kits[look.kit](look.shirt),
    // Ears and head
    look.hair !== 'scarf' &&
      `<circle cx="37" cy="55" r="5.2" fill="${skin}"/><circle cx="83" cy="55" r="5.2" fill="${skin}"/><path d="M35.5 53A3 3 0 0 1 37 57.5M84.5 53A3 3 0 0 0 83 57.5" fill="none" stroke="${shade}" stroke-width="1.4"/>`,
    `<path d="M37.5 45C37.5 28 48 21 60 21C72 21 82.5 28 82.5 45V54C82.5 72 72 82.5 60 82.5C48 82.5 37.5 72 37.5 54Z" fill="${skin}"/>`,
    look.beard && beard(look.beard, brow),
    // Face
    `<circle cx="46.5" cy="63" r="4" fill="${lips}" opacity=".16"/><circle cx="73.5" cy="63" r="4" fill="${lips}" opacity=".16"/>`,
    `<ellipse cx="51" cy="53.5" rx="2.3" ry="2.9" fill="${ink}"/><ellipse cx="69" cy="53.5" rx="2.3" ry="2.9" fill="${ink}"/><circle cx="51.8" cy="52.5" r=".8" fill="#fff"/><circle cx="69.8" cy="52.5" r=".8" fill="#fff"/>`,
    `<path d="M46.5 47Q51 44 55 46.5M65 46.5Q69 44 73.5 47" fill="none" stroke="${brow}" stroke-width="2.2" stroke-linecap="round"/>`,
    `<path d="M60 55.5Q62.8 60.5 59.5 61.5" fill="none" stroke="${shade}" stroke-width="2" stroke-linecap="round"/>`,
    `<path d="M51.5 67.5Q60 70 68.5 67.5Q66.5 75.5 60 75.5Q53.5 75.5 51.5 67.5Z" fill="${lips}"/><path d="M53 68Q60 70 67 68L66 70.8Q60 72 54 70.8Z" fill="#fff"/>`,
    over && `<path d="${over}" fill="${hair}" fill-rule="evenodd"/>`,
    look.hair === 'scarf' &&
      `<path d="M39 53C38 68 47 82 60 82C73 82 82 68 81 53C81 38 73 29 60 29C47 29 39 38 39 53ZM35 76C44 96 72 98 90 88M33 88C46 104 70 106 84 100" fill="none" stroke="${ink}" stroke-width="1.6" stroke-linecap="round" opacity=".22"/>`,
    look.hair === 'cap' &&
      `<path d="M36 44C34 26 46 14 60 14C74 14 86 26 84 44Z" fill="${look.shirt}"/><path d="M34 45C44 36 76 36 86 45C90 47 88 50 84 49C70 43 50 43 36 49C32 50 30 47 34 45Z" fill="${look.shirt}"/><path d="M34 45C44 36 76 36 86 45C90 47 88 50 84 49C70 43 50 43 36 49C32 50 30 47 34 45Z" fill="${ink}" opacity=".25"/><circle cx="60" cy="15" r="2" fill="#fff"/>`,
    look.glasses &&
      `<g fill="#fff" fill-opacity=".25" stroke="${ink}" stroke-width="1.7"><rect x="43" y="47.5" width="14.5" height="12.5" rx="5"/><rect x="62.5" y="47.5" width="14.5" height="12.5" rx="5"/><path d="M57.5 52Q60 50.5 62.5 52M43 52L38 51M77 52L82 51" fill="none"/></g>`,
    look.earrings &&
      `<circle cx="36" cy="62" r="1.8" fill="#ffd54a"/><circle cx="84" cy="62" r="1.8" fill="#ffd54a"/>`,
  ];
  // The filter is needed because `join` would write `false` into the drawing as text. The view box
  // shows x from 3 to 117 and y from 2 to 116, which cuts off the lower edge of the shoulders,
  // drawn down to 122.
  return svg(360, 360, parts.filter(Boolean).join(''), '3 2 114 114');
}

/**
 * Both kinds share the upper edge, which runs just above the mouth. They differ in the lowest
 * point: the chin ends at 82.5, so stubble at 83 follows it while a full beard at 88 hangs below.
 * The two control points beside the middle use the same height, which keeps the curve smooth
 * there. Stubble is mostly transparent, so the skin shows through.
 */
function beard(kind: 'stubble' | 'full', tone: string): string {
  return `<path d="M37.5 53C41 62 46 64.5 51 64.5C56 62.5 64 62.5 69 64.5C74 64.5 79 62 82.5 53V56C82.5 74 72 ${kind === 'full' ? 88 : 83} 60 ${kind === 'full' ? 88 : 83}C48 ${kind === 'full' ? 88 : 83} 37.5 74 37.5 56Z" fill="${tone}" opacity="${kind === 'full' ? 1 : 0.28}"/>`;
}
