import { box, face, greek, icon, quiet, raised } from './interface.ts';
import { colour, round, svg, drawText } from './svg.ts';

/**
 * Short upright advertising videos for the sibling product: a phone on which somebody organises a
 * team. Each video is a drawing for every moment, and its poster is one of them.
 */
export type ReelVideo = 'reel-availability' | 'reel-chat' | 'reel-payments';

export const REEL = { width: 360, height: 640 };

const { action, bad, bar, good, page, white } = colour;
const deep = '#172c40';
const mint = '#50dcaa';
const PEOPLE: [account: number, name: string][] = [
  [4102, 'Maya'],
  [4111, 'Jonas'],
  [4112, 'Priya'],
  [4113, 'Tomos'],
  [4115, 'Marcus'],
  [4118, 'Grace'],
];

/**
 * Returns the progress, from 0 to 1 and eased, of something that begins at `begins` and takes
 * `takes` seconds.
 */
function share(second: number, begins: number, takes = 0.5): number {
  const linear = Math.min(1, Math.max(0, (second - begins) / takes));
  return 1 - (1 - linear) ** 3;
}

const group = (inside: string, y: number, shown: number): string =>
  shown ? `<g transform="translate(0 ${round(y)})" opacity="${round(shown)}">${inside}</g>` : '';

const disc = (x: number, y: number, r: number, fill: string): string =>
  `<circle cx="${x}" cy="${y}" r="${round(r)}" fill="${fill}"/>`;

const bars = (title: string): string =>
  box(40, 86, 280, 54, 0, deep) + drawText(title, 180, 120, 19, { fill: white, anchor: 'middle' });

/** Shows members who confirm one after the other. */
function availability(second: number): string {
  const rows = PEOPLE.map(([account, name], index) => {
    const said = share(second, 1.2 + index * 1.3, 0.35);
    const comes = index !== 3;
    return (
      raised(box(52, 154 + index * 62, 256, 52, 10, white)) +
      face(account, 62, 161 + index * 62, 38) +
      drawText(name, 112, 186 + index * 62, 16) +
      disc(282, 180 + index * 62, 15 * said, comes ? good : bad) +
      (said > 0.5 ? icon(comes ? 'fas-check' : 'far-times', 273, 171 + index * 62, 18, white) : '')
    );
  });
  const coming = PEOPLE.filter((_, index) => index !== 3 && second > 1.4 + index * 1.3).length;
  return bars(`Saturday: ${coming} of 6`) + rows.join('');
}

const TALK: [account: number, mine: boolean, widths: number[]][] = [
  [4111, false, [120, 80]],
  [4101, true, [90]],
  [4112, false, [140, 110, 60]],
  [4118, false, [70]],
  [4101, true, [130, 50]],
];

/** Shows messages arriving, and a thumbs-up for the last one. */
function chat(second: number): string {
  let y = 160;
  const said = TALK.map(([account, mine, widths], index) => {
    const height = 24 + widths.length * 15;
    const shown = share(second, 1 + index * 1.7);
    const x = mine ? 146 : 96;
    const drawn =
      (mine ? '' : face(account, 54, y, 34)) +
      raised(box(x, y, 160, height, 14, mine ? mint : white)) +
      greek(
        x + 14,
        y + 15,
        widths.map((width) => Math.min(width, 132)),
        {
          fill: mine ? '#1f8f69' : '#c9cdd6',
          step: 15,
        },
      );
    y += height + 16;
    return group(drawn, 24 * (1 - shown), shown);
  });
  const liked = share(second, 9.6, 0.4);
  return (
    bars('Larkfield U14') +
    said.join('') +
    (liked ? disc(148, y - 18, 17 * liked, action) : '') +
    (liked > 0.5 ? icon('fas-thumbs-up', 139, y - 27, 18, white) : '')
  );
}

/** Shows a ring that fills as members pay. */
function payments(second: number): string {
  const paid = PEOPLE.map((_, index) => share(second, 1.4 + index * 1.4, 0.6));
  const part = paid.reduce((sum, one) => sum + one, 0) / PEOPLE.length;
  const around = 2 * Math.PI * 58;
  const rows = PEOPLE.slice(0, 4).map(([account, name], index) => {
    const y = 330 + index * 50;
    return (
      face(account, 60, y, 34) +
      drawText(name, 106, y + 22, 15) +
      (paid[index] > 0.5
        ? drawText('paid', 300, y + 22, 14, { fill: good, anchor: 'end' })
        : drawText('24.00', 300, y + 22, 14, { fill: quiet, anchor: 'end', weight: 400 }))
    );
  });
  return (
    bars('Season fees') +
    `<circle cx="180" cy="234" r="58" fill="none" stroke="#e3e4e8" stroke-width="15"/>` +
    `<circle cx="180" cy="234" r="58" fill="none" stroke="${mint}" stroke-width="15" stroke-dasharray="${round(part * around)} ${round(around)}" transform="rotate(-90 180 234)"/>` +
    drawText(`${Math.round(part * 100)}%`, 180, 243, 27, { anchor: 'middle' }) +
    rows.join('')
  );
}

const drawn: Record<ReelVideo, (second: number) => string> = {
  'reel-availability': availability,
  'reel-chat': chat,
  'reel-payments': payments,
};

/** Times (s) at which something pops up and a sound is played. */
export const reelSounds: Record<ReelVideo, number[]> = {
  'reel-availability': [1.2, 2.5, 3.8, 5.1, 6.4, 7.7],
  'reel-chat': [1, 2.7, 4.4, 6.1, 7.8, 9.6],
  'reel-payments': [1.4, 2.8, 4.2, 5.6, 7, 8.4],
};

/** Draws the parts that don't move. */
export const reelStill = (ground = deep): string =>
  box(0, 0, REEL.width, REEL.height, 0, ground) +
  `<circle cx="300" cy="90" r="190" fill="#fff" opacity=".08"/><circle cx="40" cy="600" r="150" fill="#fff" opacity=".06"/>` +
  raised(box(30, 52, 300, 620, 36, bar)) +
  box(40, 62, 280, 600, 28, page) +
  box(40, 62, 280, 60, 28, deep);

export const drawReel = (video: ReelVideo, second: number): string => drawn[video](second);

/** Draws the poster of a video in its own colour. */
export const reelPoster = (video: ReelVideo, ground: string): string =>
  svg(REEL.width, REEL.height, reelStill(ground) + drawReel(video, 6.9));

/** Logo and name of the sibling product for dark backgrounds. */
export const reelsLogo = svg(
  120,
  120,
  `<path d="M86 34A37 37 0 1 0 86 86" fill="none" stroke="${mint}" stroke-width="13" stroke-linecap="round"/><circle cx="88" cy="60" r="9" fill="${mint}"/>`,
);
