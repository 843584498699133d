/** Text colours for formatted texts; all are legible on the app's pages. */
export const textColours: Record<string, string> = {
  Red: 'rgb(199, 33, 31)',
  Green: 'rgb(25, 123, 35)',
  Blue: 'rgb(33, 110, 155)',
  Grey: 'rgb(101, 101, 101)',
};

/** Background colours for formatted texts. */
export const markerColours: Record<string, string> = {
  Yellow: 'rgb(255, 243, 168)',
  Green: 'rgb(229, 245, 230)',
  Blue: 'rgb(227, 242, 249)',
  Red: 'rgb(251, 230, 230)',
};

const ours = new Set([
  ...Object.values(textColours).map((colour) => `color: ${colour}`),
  ...Object.values(markerColours).map((colour) => `background-color: ${colour}`),
]);

/** Whether a style gives one of these colours and nothing else. */
export const isTextColour = (style: string): boolean => ours.has(style.replace(/;\s*$/, ''));
