/** The 18 colours of the chalkboard with their names, in the order in which they are shown. */
const palette: Readonly<Record<string, string>> = {
  '#000000': 'Black',
  '#000099': 'Navy',
  '#0000FF': 'Blue',
  '#66C2FF': 'Light blue',
  '#6600FF': 'Violet',
  '#CC00FF': 'Purple',
  '#FF0099': 'Pink',
  '#FF0000': 'Red',
  '#990000': 'Dark red',
  '#FF6600': 'Orange',
  '#FFCC63': 'Sand',
  '#FFFF00': 'Yellow',
  '#8DBF46': 'Grass green',
  '#00FF00': 'Bright green',
  '#006600': 'Dark green',
  '#333333': 'Dark grey',
  '#999999': 'Grey',
  '#FFFFFF': 'White',
};

export const defaultColors: readonly string[] = Object.keys(palette);

/** Returns a colour's name, or the colour itself if it has none, as in some older drawings. */
export const colourName = (colour: string): string => palette[colour.toUpperCase()] ?? colour;

const grass = '#a0d038';
/** Canvas colours by `sportCodeId`. */
const canvasColours: Record<number, string> = {
  ...on('#ffcc63', 1002, 1008, 1613, 4537, 2386),
  ...on('#ffffff', 1013, 1096, 1003, 2128, 3332, 3848, 1699),
  ...on('#66c2ff', 1614),
};

function on(colour: string, ...sportCodes: number[]): Record<number, string> {
  return Object.fromEntries(sportCodes.map((code) => [code, colour]));
}

export function canvasColour(sportCodeId: number): string {
  return canvasColours[sportCodeId] ?? grass;
}
