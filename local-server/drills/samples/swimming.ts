/*
 * Holds the twelve swimming drills and the `swimming` object that `drillsOf` turns into full
 * drills. `stretch` converts metres to picture units, x being 9 plus 4.1 per metre: the cones for
 * 10 m and 20 m stand at x 50 and 91. Lanes count from 0, so `stretch(1, 0.5, 8)` marks the second
 * lane from x 11.05 to 41.8, and 4.2 to either side of y 25. Swimmers and runs use plain
 * coordinates and must be kept in step with `LANES` by hand. Clips are looked up while the module
 * loads, so an unknown name makes the import fail.
 */
import {
  attack,
  coach,
  cone,
  diagram,
  dribble,
  type Item,
  run,
  text,
  zone,
} from '../../pictures/diagram.ts';
import type { DrillText, SportLibrary } from './sample-drill.ts';
import { video, libraryVideo } from './sample-media.ts';

/** y of the middle of each of the six lanes. */
const LANES = [14, 25, 35, 45, 55, 66];
/** Draws a line along part of a lane; `from` and `to` are metres from the left wall. */
const stretch = (lane: number, from: number, to: number, label?: string): Item =>
  zone(9 + 4.1 * from, LANES[lane] - 4.2, 4.1 * (to - from), 8.4, label);

/** Contains one drill for each way in which the app can show a drill. */
const frontCrawl: DrillText[] = [
  {
    title: '001 Push and Glide',
    setup: `Any lane, three swimmers, no equipment. Start in the water with both feet on the wall.`,
    description: `Sink half a metre, push off, and hold the streamline until the speed is gone: one hand on the other, biceps behind the ears, toes pointed.
Mark where the head comes up. Six tries; each one should go a hand's width further.
Eight metres without a kick is good for a twelve-year-old.`,
    coachingPoints: `- Look at the bottom, not forward. The head is the rudder.
- Squeeze the ears with the arms; a gap there costs a metre.
- Push straight back. Who jumps up first and then falls forward has lost it already.`,
    progression: `Add six fast kicks when the glide gets slow, then the first stroke without a breath.`,
    diagram: diagram(
      'swimming-pool',
      stretch(1, 0.5, 8, 'glide'),
      stretch(3, 0.5, 8, 'glide'),
      stretch(3, 8, 13, 'kick'),
      attack(12, 14, '1'),
      attack(12, 35, '2'),
      run([12, 14], [44, 14]),
      run([12, 35], [64, 35]),
      coach(46, 5, 'C'),
    ),
  },
  {
    title: '002 Kick on the Side',
    setup: `Lanes of 25 m, fins for beginners. One arm stretched forward, the other on the hip.`,
    description: `Lie on the side and kick twelve times, then roll over through the water with one stroke and kick on the other side.
The lower ear rests on the arm, the mouth is just out of the water. Breathe whenever you like.
Four lengths with twenty seconds between them.`,
    coachingPoints: `- Hips on top of each other, belly button at the side wall.
- Small kicks from the hip; knees that bend make foam and no speed.
- The forward hand stays ten centimetres under the surface.
- Swimmers who sink look up. Send the eyes back down to the side.`,
    progression: `Six kicks a side, then four, until it is front crawl with a calm head.`,
    media: { fileType: '9' },
    diagram: diagram(
      'swimming-pool',
      stretch(1, 2, 9, '12 kicks'),
      stretch(1, 12, 19, '12 kicks'),
      attack(14, 35, 'A'),
      dribble([14, 35], [47, 35]),
      run([50, 35], [58, 35]),
      dribble([60, 35], [92, 35]),
      text(54, 45, 'roll'),
    ),
  },
  {
    title: '003 Catch-Up',
    setup: `Lanes of 25 m, swimmers start ten seconds apart.`,
    description: `One hand waits in front until the other has touched it; only then does it pull. There is always an arm stretched forward.
Count strokes for a length. Catch-up needs two or three fewer than normal crawl.
Six lengths: two catch-up, one normal, and again. The normal one should feel longer by now.`,
    coachingPoints: `- Touch lightly, with the thumbs. Hands that lie on each other push the shoulder down.
- Keep kicking while you wait: that is the whole difficulty.
- Pull all the way to the thigh before the recovery.`,
    progression: `Leave a gap of a hand between the hands, then of a head. That is the timing you want to keep.`,
    media: video('swimming-catch-up'),
    diagram: diagram(
      'swimming-pool',
      attack(16, 25, '1'),
      attack(16, 45, '2'),
      run([16, 25], [104, 25]),
      run([16, 45], [104, 45]),
      text(60, 35, 'touch, then pull'),
    ),
  },
  {
    title: '004 Fingertip Drag',
    setup: `Lanes of 25 m. The coach stands at the side and looks along the surface.`,
    description: `Swim crawl and draw the fingertips along the surface during the recovery, from the hip to the shoulder.
To do so the elbow has to be the highest point, and that is all this is about.
Eight times 25 m with fifteen seconds' rest, every second one without dragging.
AUDIO DESCRIPTION ON`,
    coachingPoints: `- Relaxed hand, thumb near the body.
- If the arm swings round the side, the body isn't rolling. Go back to kicking on the side.
- Enter in front of the shoulder, not in front of the head.`,
    progression: `Drag the whole hand, then only think of it.`,
    media: video('swimming-fingertip-drag'),
    diagram: diagram(
      'swimming-pool',
      attack(16, 35, 'A'),
      dribble([16, 35], [104, 35]),
      coach(60, 5, 'C'),
      run([60, 5], [60, 28]),
      cone(30, 5),
      cone(90, 5),
    ),
  },
  {
    title: '005 One Arm',
    setup: `Lanes of 25 m. One arm works, the other lies at the side of the body.`,
    description: `Twenty-five metres with the right arm, then the left. Breathe to the side of the resting arm.
It feels unbalanced because it is: the hips have to roll without help from the other hand.
Three lengths with each arm, the fourth with both.`,
    coachingPoints: `- Start the roll from the hip, the arm follows.
- Catch first: fingertips down, elbow up, then press back.
- Resting arm still. As soon as it steers, the exercise is over.`,
    progression: `Resting arm in front; breathe to the side of the working arm.`,
    media: libraryVideo('swimming-one-arm'),
    diagram: diagram(
      'swimming-pool',
      attack(16, 25, 'R'),
      attack(104, 45, 'L'),
      run([16, 25], [104, 25]),
      run([104, 45], [16, 45]),
      text(60, 16, 'right arm'),
      text(60, 57, 'left arm'),
    ),
  },
  {
    title: '006 Scull in Front',
    setup: `Shallow end, a pull buoy between the legs, 15 m marked by a cone.`,
    description: `Arms stretched forward, elbows just below the surface. The hands draw a flat figure of eight and the body creeps ahead.
It is slow. If it is fast, somebody is kicking.
Four times 15 m, then a length of crawl with the same pressure on the palms.`,
    coachingPoints: `- Palms turn out a little on the way out, in on the way in.
- Wrists firm, fingers almost closed.
- Feel the water on the forearm as well. The hand alone is a small paddle.`,
    progression: `Scull at the hips, feet first.`,
    media: { fileType: 'VMP4', videoDuration: '0', hasHtml5: true, width: 400, height: 300 },
    diagram: diagram(
      'swimming-pool',
      stretch(2, 0.5, 15, 'scull'),
      attack(14, 45, 'A'),
      dribble([14, 45], [24, 43], [34, 47], [44, 43], [54, 47], [70, 45]),
      cone(70, 5),
      run([73, 45], [106, 45]),
    ),
  },
  {
    title: '007 Three, Five, Seven',
    setup: `Four lengths in each set, lanes of 25 m, swimmers of similar speed together.`,
    description: `Breathe every third stroke on the first length, every fifth on the second, every seventh on the third. Swim the last as you like.
Breathe out all the time under water. Most people who run out of air have not run out: they never let the old air go.
Three sets with thirty seconds between. Nobody holds the breath beyond comfort.`,
    coachingPoints: `- One eye stays in the water.
- Turn the head with the body, and back before the hand enters.
- Odd numbers change the side. That straightens a crooked stroke within weeks.`,
    progression: `Backwards: seven, five, three, at rising speed.`,
    media: { fileType: 'ANIM', hasSvg: true },
    diagram: diagram(
      'swimming-pool',
      attack(14, 14, '3'),
      attack(106, 35, '5'),
      attack(14, 55, '7'),
      run([14, 14], [104, 14]),
      run([106, 35], [16, 35]),
      run([14, 55], [104, 55]),
    ),
  },
  {
    title: '008 Closed Fists',
    setup: `Lanes of 25 m, nothing else. A tennis ball in each hand if fists keep opening.`,
    description: `Swim a length with closed fists. The forearms have to do the work, so the elbows come up on their own.
Open the hands for the next length and enjoy how much water there is.
Six lengths in turn, count the strokes, compare.`,
    coachingPoints: `- Press with the forearm, from the elbow down.
- Don't hurry. The stroke rate rises by itself when the grip is lost.
- Keep the exit at the thigh; fists like to leave at the belt.`,
    progression: `Fist on the right, hand on the left, then the other way round.`,
    media: { fileType: '21', hasHtml5: true, fileName: 'closed fists', width: 400, height: 300 },
    diagram: diagram(
      'swimming-pool',
      stretch(1, 0.5, 24.5, 'fists'),
      stretch(3, 0.5, 24.5, 'open hands'),
      attack(14, 35, 'A'),
      run([14, 35], [104, 35]),
    ),
  },
  {
    // The page of its animation is broken, as some old ones are, so the app shows the diagram.
    title: '009 Descending Fifties',
    setup: `Eight times 50 m, start every 75 seconds, a clock that everybody can see.`,
    description: `Each fifty is a second faster than the one before, in two groups of four. The fifth is as slow as the first again.
The art is in the first two: who starts too fast has nowhere to go.
Write down the eight times. A straight line down is worth more than one good number.`,
    coachingPoints: `- Go faster by a better push-off first, by more strokes last.
- Same number of strokes on one and two.
- Read your own time at the wall before you talk.`,
    progression: `Start every 65 seconds.`,
    media: {
      fileType: '21',
      hasHtml5: true,
      fileName: 'descending-fifties',
      width: 400,
      height: 300,
    },
    diagram: diagram(
      'swimming-pool',
      [0, 1, 2, 3].flatMap((index): Item[] => [
        attack(14, LANES[index + 1], String(index + 1)),
        run([14, LANES[index + 1]], [58 + 14 * index, LANES[index + 1]]),
      ]),
      text(60, 14, 'after 15 seconds'),
    ),
  },
  {
    title: '010 Build to the Wall',
    setup: `Lanes of 25 m with cones at 10 m and 20 m on the deck.`,
    description: `Ten metres easy, ten metres quicker, the last five flat out, and the hand hits the wall on a full stroke.
Swimmers practise beginnings a hundred times a week and endings never. This is for the endings.
Eight lengths, forty seconds between.`,
    coachingPoints: `- Faster kick first, faster arms after it.
- No breath inside the last five metres.
- Finish on the fingertips, on the side, with the head down.
- Gliding to the wall is slower than half a stroke more.`,
    progression: `Race in pairs; the slower swimmer gets a start of two metres.`,
    media: { ...libraryVideo('swimming-build-to-the-wall'), fileType: '21', videoDuration: '0' },
    diagram: diagram(
      'swimming-pool',
      stretch(2, 0.5, 10, 'easy'),
      stretch(2, 10, 20, 'quicker'),
      stretch(2, 20, 24.8, 'flat out'),
      cone(50, 5),
      cone(91, 5),
      attack(14, 45, 'A'),
      run([14, 45], [106, 45]),
    ),
  },
];

/**
 * The first drill sets `code`, so it is found as "video27" and not as S28101, though its id is
 * still 28101. The second has neither code nor media and becomes S28102 with the type "CHLK". The
 * turn is drawn as three runs: in at y 35, round at the wall as far as x 106, and out at y 26, one
 * lane further up the list. The glide is marked beside that way out, in lane 0, from x 66.4 to 91.
 * The hoops are written as plain items, since the helpers imported here have none for them.
 */
const startsAndTurns: DrillText[] = [
  {
    title: 'Tumble Turn in Four Steps',
    setup: `Lanes of 25 m, a lane line or a floating noodle 2 m before the wall.`,
    description: `One: somersault over the noodle in open water. Two: the same with a swim up to it. Three: turn at the wall and stop with the feet on it. Four: push off on the back and roll over in the glide.
Spend a session on each step. A turn learnt in ten minutes has to be unlearnt in ten weeks.`,
    coachingPoints: `- Last stroke to the hip, chin to the chest, and the body follows.
- Small ball, fast turn: heels to the seat.
- Feet land hip-wide, knees bent at a right angle.
- Don't look for the wall with the head up. The T on the floor tells you.`,
    progression: `Ten turns in a row from 10 m out, no breath on the first stroke after each.`,
    code: 'video27',
    media: { fileType: '21', hasHtml5: true, width: 400, height: 300 },
    diagram: diagram(
      'swimming-pool',
      attack(66, 35, 'A'),
      run([66, 35], [92, 35]),
      run([94, 35], [106, 32], [104, 27], [94, 26]),
      run([92, 26], [60, 26]),
      stretch(0, 14, 20, 'glide'),
    ),
  },
  {
    title: 'Explode off the Block',
    setup: `Deep end, at least 2 m of water, starting blocks. One swimmer at a time on each lane.`,
    description: `Dive through a hoop that floats 3 m out. Hands, head, hips and feet go in through the same hole.
Hold the streamline, four dolphin kicks, then swim. The coach takes the time at 10 m.
Five dives each. Stop when the feet start to slap: that is tiredness, not technique.`,
    coachingPoints: `- Weight on the front foot, back heel up, pull on the block.
- Push out and not up. The hips rise first.
- Head between the arms before the hands touch the water.
- Nobody dives before the lane in front is free.`,
    progression: `React to a clap, a whistle, a flash: a different signal each time.`,
    diagram: diagram(
      'swimming-pool',
      attack(5, 25, '1'),
      attack(5, 45, '2'),
      { kind: 'thing', thing: 'hoop', at: [24, 25] },
      { kind: 'thing', thing: 'hoop', at: [24, 45] },
      run([5, 25], [22, 25]),
      run([5, 45], [22, 45]),
      dribble([27, 25], [48, 25]),
      dribble([27, 45], [48, 45]),
      cone(50, 5),
      text(62, 35, '10 m'),
    ),
  },
];

/**
 * Front crawl gets the ids 28001 to 28010 and codes such as S28001, starts and turns 28101 and
 * 28102. The numbers 001 to 010 in the front crawl titles are typed by hand and match the ids only
 * because of the order of the array; a drill inserted in the middle shifts the ids after it but
 * not the titles. No drill here is featured, so `drillsOf` sets false for all twelve. Category
 * titles are written as HTML, with the ampersand as an entity, while `catFolder` is the plain name
 * that each drill carries as its category.
 */
export const swimming: SportLibrary = {
  sport: 'Swimming',
  letter: 'S',
  firstId: 28_001,
  categories: [
    {
      catTitle: 'Front Crawl, Step by Step',
      catFolder: 'front-crawl',
      description: 'Ten exercises in the order in which they build on each other.',
      drills: frontCrawl,
    },
    {
      catTitle: 'Starts &amp; Turns',
      catFolder: 'starts-and-turns',
      description: 'Free speed at both ends of the pool.',
      drills: startsAndTurns,
    },
  ],
};
