/*
 * Finds the picture and title for a line's end caps by turning the pair of caps into one
 * `EndCapChoice`, which is then looked up in the list.
 */
import type { EndCapChoice } from '../board/end-caps';
import type { ToolSettings } from '../catalogue/chalk-tool';

interface EndCapPicture {
  choice: EndCapChoice;
  title: string;
  picture: string;
}

export const endCapPictures: readonly EndCapPicture[] = [
  { choice: 'arrow', title: 'Arrow', picture: './assets/gfx/arrowHead.png' },
  { choice: 'arrowDbl', title: 'Arrows at both ends', picture: './assets/gfx/arrowHeadDouble.png' },
  { choice: 'none', title: 'Plain line', picture: './assets/gfx/noHead.png' },
  { choice: 'screen', title: 'Screen', picture: './assets/gfx/screenLine.png' },
];

/** Returns the picture and title for a line's end caps. */
export function pictureOfEndCap(endCap: ToolSettings['endCap']): EndCapPicture | undefined {
  if (!endCap) return undefined;
  const choices: Record<string, EndCapChoice> = {
    '-arrow': 'arrow',
    'arrow-arrow': 'arrowDbl',
    '-': 'none',
    '-screen': 'screen',
  };
  // A missing cap counts as empty text, so a line with just an end arrow gives "-arrow". An
  // unlisted pair such as "arrow-" finds nothing, and the result is undefined.
  const choice = choices[`${endCap.startType ?? ''}-${endCap.endType ?? ''}`];
  return endCapPictures.find((cap) => cap.choice === choice);
}
