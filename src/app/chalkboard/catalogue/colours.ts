/** The 18 colours of the chalkboard, in the order in which every choice shows them. */
export const defaultColors: readonly string[] = [
  '#000000',
  '#000099',
  '#0000FF',
  '#66C2FF',
  '#6600FF',
  '#CC00FF',
  '#FF0099',
  '#FF0000',
  '#990000',
  '#FF6600',
  '#FFCC63',
  '#FFFF00',
  '#8DBF46',
  '#00FF00',
  '#006600',
  '#333333',
  '#999999',
  '#FFFFFF',
];

const grass = '#a0d038';
/** By sport code. */
const canvasColours: Record<number, string> = {
  ...on('#ffcc63', 1002, 1008, 1613, 4537, 2386),
  ...on('#ffffff', 1013, 1096, 1003, 2128, 3332, 3848, 1699),
  ...on('#66c2ff', 1614),
};

function on(colour: string, ...sportCodes: number[]): Record<number, string> {
  return Object.fromEntries(sportCodes.map((code) => [code, colour]));
}

/** The colour of a sport's canvas. */
export function canvasColour(sportCodeId: number): string {
  return canvasColours[sportCodeId] ?? grass;
}
