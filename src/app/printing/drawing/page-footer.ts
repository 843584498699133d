/*
 * Fills the bottom strip of a page from both edges inwards. `left` moves right past the group
 * icon, `right` moves left past the QR code, and the strapline and logo are placed from there. The
 * page label gets the width that remains, so it must be measured last. Pictures and texts don't
 * mark themselves here, so the caller has to wrap the call in `decorate`.
 */
import { getFieldValue } from '../../plan/layout/cell-rows';
import type { SessionEntityBean } from '../../plan/session-plan';
import { LOGO } from '../../plan/templates/template-cells';
import { paragraphsOf } from '../layout/markup';
import type { PlanLayout } from '../layout/print-layout';
import { plainText } from '../layout/text';
import type { PdfPaper } from './pdf-paper';
import type { PrintArt } from './print-art';

const GROUP_ICON = 18;
const CODE = 38;
/**
 * Covers the logo's width of 60 and a gap of 5. The label leaves this room free even if no logo is
 * drawn.
 */
const LOGO_ROOM = 65;

export interface PageFooter {
  page: number;
  layout: PlanLayout;
  plan: SessionEntityBean;
  art: PrintArt;
  /** Whether the page already shows the logo. */
  hasLogo: boolean;
  /** Address that opens the plan in a browser. */
  link?: string;
}

/**
 * Draws the last line of a page: the plan's title, the page number, and a code or address that
 * leads to the app.
 */
export function drawPageFooter(footer: PageFooter, paper: PdfPaper): void {
  const { page, layout, plan, art, link } = footer;
  const { width, height, left: margin } = layout.sheet;
  const base = height - 12.25;
  let left = margin;
  let right = width - margin;
  const icon = art.pictures.get(art.groupIcon ?? '');
  if (icon && page > 1) {
    paper.image(icon, left, base - GROUP_ICON, GROUP_ICON, GROUP_ICON);
    left += GROUP_ICON + 5;
  }
  if (link) {
    right -= CODE;
    paper.box(right, base - CODE, CODE, CODE, { fill: '#FFFFFF' });
    // The code is inset by 2 on each side, so it is 34 wide on its white box of 38.
    paper.qrCode(link, right + 2, base - CODE + 2, CODE - 4);
  }
  const strap = strapLine(footer);
  // Aligns the strapline to the right: with `right` at 500 and a text of 200, it starts at 295.
  const strapLeft = right - paper.width(strap, 'normal', 9) - 5;
  paper.text(strap, strapLeft, base, { size: 9 });
  const logo = art.drawings.get(LOGO);
  if (logo && !footer.hasLogo) paper.drawing(logo, strapLeft - LOGO_ROOM, height - 20.75, 60);

  const titleWidth = layout.template.orientation === 'Landscape' ? 150 : 120;
  const title = oneLine(plan.title ?? '', 'bold', 12, titleWidth, paper);
  paper.text(title, left, height - 22.75, { size: 12, face: 'bold' });
  const number = `${page} of ${layout.pages}`;
  const ability = abilityOf(layout, plan);
  const label = ability ? `${number}: ${ability}` : number;
  // With `strapLeft` at 300 and `left` at 40, the label may be 190 wide.
  const labelWidth = strapLeft - LOGO_ROOM - left - 5;
  paper.text(oneLine(label, 'normal', 9, labelWidth, paper), left, base, { size: 9 });
}

function strapLine({ layout, link, art }: PageFooter): string {
  const isLandscape = layout.template.orientation === 'Landscape';
  if (link) {
    const invitation = 'View the interactive session - scan the QR code.';
    return isLandscape
      ? `Plan like a pro with the Kestrova session planner. ${invitation}`
      : invitation;
  }
  const who = isLandscape ? 'the Kestrova session planner' : 'Kestrova';
  return `Plan like a pro with ${who}. Join for free at ${art.hosts.mainServer}`;
}

function oneLine(
  text: string,
  face: 'normal' | 'bold',
  size: number,
  width: number,
  paper: PdfPaper,
): string {
  const whole = plainText(paragraphsOf(text, face)).replaceAll('\n', ' ');
  if (paper.width(whole, face, size) <= width) return whole;
  // Spreading splits by code point, so shortening never cuts a surrogate pair in half.
  const letters = [...whole];
  // The dots count towards the width. If not even one letter fits, only the dots remain.
  while (letters.length && paper.width(`${letters.join('')}...`, face, size) > width) letters.pop();
  return `${letters.join('').trimEnd()}...`;
}

/** Returns the ability level of the players, if the plan's template has a field for it. */
function abilityOf({ header }: PlanLayout, plan: SessionEntityBean): string {
  // If several fields match, the last one in the header counts.
  const cell = header
    .flat()
    .map((one) => one.cell)
    .filter(({ name }) => /ability/i.test(name))
    .at(-1);
  return cell ? plainText(paragraphsOf(getFieldValue(plan, cell))).replaceAll('\n', ' ') : '';
}
