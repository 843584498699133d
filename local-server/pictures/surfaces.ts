/** Colours of the ground of a pitch or court. */
export interface Surface {
  ground: string;
  surround: string;
  /** A second colour for mowing stripes, lanes and painted zones. */
  tone: string;
  /** Colour of the lines: white on dark ground, dark on ice. */
  mark: string;
}

const white = '#ffffff';
const grass: Surface = { ground: '#3f9459', surround: '#34804b', tone: '#479d61', mark: white };

export const surfaces = {
  hockey: { ground: '#2a86b4', surround: '#236f98', tone: '#2f8dbb', mark: white },
  netball: { ground: '#7c62ab', surround: '#5f4a8a', tone: '#886fb5', mark: white },
  football: grass,
  rugby: { ground: '#35814c', surround: '#2b6c3f', tone: '#3c8a54', mark: white },
  cricket: { ground: '#6a9c48', surround: '#587f3b', tone: '#73a551', mark: white },
  basketball: { ground: '#cf8f52', surround: '#a9642f', tone: '#b5682f', mark: white },
  tennis: { ground: '#3a72ab', surround: '#4a8b63', tone: '#437bb4', mark: white },
  swimming: { ground: '#3fa9cd', surround: '#d8dde2', tone: '#4fb5d7', mark: white },
  iceHockey: { ground: '#eaf3f8', surround: '#7f98a8', tone: '#dbeaf2', mark: '#323232' },
  volleyball: { ground: '#d98b4a', surround: '#3f7f9f', tone: '#e0965a', mark: white },
  handball: { ground: '#3f95a0', surround: '#e0a458', tone: '#4a9faa', mark: white },
  athletics: { ground: '#c1573b', surround: '#3f9459', tone: '#cb6348', mark: white },
  hall: { ground: '#4b5568', surround: '#3d4656', tone: '#556075', mark: white },
} satisfies Record<string, Surface>;
