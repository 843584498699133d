import { type Actions, openText, Reply } from '../action.ts';
import { drawBanner } from '../pictures/banner.ts';
import { colour, element, middle, svg, drawText } from '../pictures/svg.ts';

/** Badges of the sample groups: colour and letters on a shield. */
const signs: Record<string, [ground: string, letters: string]> = {
  larkfield: [colour.brandDeep, 'LHC'],
  juniors: [colour.brand, 'LJ'],
  ponte: [colour.good, 'PFA'],
  eastgate: ['#8a4fb5', 'EN'],
  fernhill: ['#2f7d4f', 'FS'],
  organisation: [colour.panel, 'NSC'],
};

function sign(name: string): string | undefined {
  if (!Object.hasOwn(signs, name)) return undefined;
  const [fill, letters] = signs[name];
  const shield = 'M12 10H108V62C108 88 84 104 60 113C36 104 12 88 12 62Z';
  return svg(
    120,
    120,
    element('path', { d: shield, fill, stroke: colour.white, 'stroke-width': 6 }) +
      element('path', { d: 'M15 70H105L102 80H18Z', fill: colour.action }) +
      drawText(letters, 60, 56, 32, middle(colour.white)),
  );
}

const picture = (draw: (name: string) => string | undefined) =>
  openText(({ pathParams: [file] }) => {
    const drawn = draw(file.replace(/\.svg$/, ''));
    return drawn ? new Reply(drawn, 200, { 'content-type': 'image/svg+xml' }) : new Reply('', 404);
  });

export const hubPictures: Actions = {
  'drills/img/groupIcons/*': picture(sign),
  'drills/img/groupBanners/*': picture(drawBanner),
};
