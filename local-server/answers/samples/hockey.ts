/*
 * Holds the hockey questions of the sample forum as plain data, with no logic of its own. A
 * question gives its age in days instead of a date, and a message is a tuple of author id, text
 * and, where needed, an object with extras such as comments, flags or attached ids. The three
 * constants are attached to one answer of the press question, each in the list for its kind. Some
 * texts hold HTML links that begin with the literal {site}, and one of them points at another
 * question of this list, so the order matters.
 */
import type { Sample } from './thread.ts';

/** A public drill that a colleague attaches to an answer. */
const OVER_THE_PRESS = 21_012;
/**
 * The drawing attached to the long answer on the press question. It goes into customPracticeIds,
 * apart from the drill in practiceVariantIds and the plan in sessionEntityIds, because a bare
 * number does not tell its kind. In reading.ts, attachedContent looks a drawing up through
 * sketchFor with the person who asks, whereas a drill needs only the store. If sketchFor finds
 * nothing for that person, the id gets undefined instead of raising an error, and the text of the
 * answer still speaks of a drawing. Change the number only together with the drawing it names.
 */
const PRESSING = 600_002;
/**
 * The plan attached to the same answer, in sessionEntityIds. In reading.ts, attachedContent finds
 * a plan through planFor, again for the person who asks, and passes it through asOpened, so the
 * result can differ from person to person. It reads drills, drawings and plans from separate lists
 * of ids, so equal numbers of different kinds do not collide. The plan linked in the answer about
 * the winter break, 100122, is another one: its number is written into the address in the HTML and
 * not attached, so changing this constant does not touch it.
 */
const PRESS_PLAN = 100_100;

/**
 * Add new questions at the end. The press question is sixth, at index 5, and the link in the
 * answer about the low back lift ends in 52005, which is 52_000 + 5. An entry put before it would
 * move it to index 6 while the address keeps its number. The entries also differ in the lists of
 * reading.ts: 12 and 9 views are too few for MostRead, which needs more than 50, while 88 are
 * enough. Questions without answers belong to Unanswered. The unlisted one is dropped before a
 * list is chosen, so its 640 views do not count.
 */
export const hockey: Sample[] = [
  {
    title: 'How do I stop under-12s from bunching around the ball when passing?',
    asked: [
      4111,
      'We have 14 players on half a pitch. Every small game ends with ten of them within two metres of the ball. What do you use to open them up?',
    ],
    answers: [
      [
        4102,
        'Give each team three gates along the sideline and count a pass through a gate as a goal. Somebody always has to be wide to score.',
      ],
      [
        4118,
        'Two against one in lanes first, then take the lanes away. They keep the distance for a while.',
      ],
    ],
    daysAgo: 3,
  },
  {
    title: 'A receiving drill for players who stop the ball dead?',
    asked: [
      4116,
      'My midfielders trap every pass and only then look up. I would like them to receive on the move, open to the field.',
    ],
    answers: [
      [
        4101,
        'Put a passive defender one stick length behind the receiver. The first touch has to go past the defender, otherwise the ball is lost.',
      ],
    ],
    daysAgo: 9,
  },
  {
    title: 'Shooting practice with one goalkeeper and twenty players',
    asked: [
      4114,
      'How do you keep the queue moving without the keeper facing a shot every three seconds?',
    ],
    answers: [
      [
        4102,
        'Two lines, one shoots at the keeper while the other shoots at a target board. Swap after five.',
      ],
      [
        4117,
        'Let the queue play two against two in front of the circle; the winners get the shot.',
      ],
      [4112, 'Film the keeper for two minutes and show them the footwork while the others drink.'],
    ],
    daysAgo: 21,
  },
  {
    title: 'Which defending technique first: the block tackle or channelling?',
    asked: [4103, 'I take over a beginners group next week and have six sessions for defending.'],
    daysAgo: 1,
    categoryName: 'Attack & Defence',
  },
  {
    title: 'Dribbling games that work on a wet pitch',
    asked: [4111, 'Water stands on our pitch most of the winter. What still works there?'],
    answers: [
      [
        4113,
        'Lift it: 3D dribbles over a row of cones are easier on a wet pitch than a flat ball.',
      ],
    ],
    daysAgo: 34,
  },
  {
    title: 'How do you teach a press that does not fall apart after one pass?',
    categoryName: 'Attack & Defence',
    viewed: 1240,
    daysAgo: 400,
    top: [1, 4],
    asked: [
      4101,
      'Our under-16s start well: the first player runs, the second follows. Then the ball goes back to the keeper and everybody stands. How do you keep eleven players in one press for ten seconds?',
      {
        comments: [
          [4116, 'Do you press with two or three at the front?'],
          [4101, 'Two, and the third one stays in front of the circle.'],
          [4118, 'Buy my stick wax!', { deleted: true }],
        ],
      },
    ],
    answers: [
      [4112, 'Shorter pitch. Ours lasted four seconds on half a pitch and ten on a third of it.'],
      [
        4102,
        '<p>One word and one job each. The word is <b>“Go”</b>, and only the player nearest to the ball may say it.</p><p>Then three jobs: the first shows a side, the second closes the line, the third stands in the pass back. I have put our drawing, a drill and the plan of that evening below.</p>',
        {
          practiceVariantIds: [OVER_THE_PRESS],
          customPracticeIds: [PRESSING],
          sessionEntityIds: [PRESS_PLAN],
          comments: [
            [
              4101,
              'The third job was what we lacked. Thank you!',
              {
                replies: [
                  [4102, 'Tell me how it went on Saturday.'],
                  [4101, 'Won the ball six times in the first quarter.'],
                ],
              },
            ],
            [4114, 'Works with five-a-side, too.'],
            [4115, 'Removed by its author.', { deleted: true }],
          ],
        },
      ],
      [
        4113,
        'Let them press without a ball first. Somebody claps, everybody moves to the next line.',
      ],
      [4117, 'Count aloud to ten. Nobody may stop before ten, whatever happens to the ball.'],
      [
        4101,
        'We tried the counting on Tuesday. They laughed for five minutes, and then it worked.',
        { comments: [[4117, 'That is how it always starts.']] },
      ],
      [
        4118,
        'Write to me for cheap sticks, best prices, all brands.',
        { flaggedAdvertisement: true },
      ],
      [
        4111,
        'Give the attackers a goal for every pass to their keeper. It becomes a trap that your players look forward to.',
      ],
      [4116, 'Film it from behind the goal. From there they see the gap themselves.'],
      [
        4114,
        'Rest is part of it: press for ten seconds, drop for thirty. If they know that a rest comes, they run.',
      ],
      [
        4115,
        'In basketball we call it “the fence”: nobody leaves it open on the inside. My players took that picture over at once.',
      ],
      [4102, 'And praise the second player, not the one who wins the ball.'],
      [4112, 'Three weeks, ten minutes each evening. It needs no more than that.'],
    ],
  },
  {
    title: 'Does anybody have a plan for a first session after the winter break?',
    daysAgo: 60,
    viewed: 310,
    asked: [
      4114,
      'Eighteen players, cold hands, ninety minutes. I would rather not begin with running.',
    ],
    answers: [
      [
        4118,
        '<p>Ours was <a href="{site}/drills/Hockey/sessionPlans/half-term-rust-100122.jsp">Half-Term Rust</a>, with <a href="{site}/drills/Hockey/passing-and-receiving/gates-race-H21004.jsp">the gates race</a> to begin with. This is the first touch that we look for: <a href="https://youtu.be/hK3gate7Run">a minute of video</a>.</p><p>The league has <a href="https://league.example/after-the-break">a page about it</a>, too.</p>',
      ],
      [4111, 'Whatever you do, bring tea. The league’s advice: https://league.example/warm-hands'],
    ],
  },
  {
    title: 'Is a low back lift enough to play the ball through a tackle?',
    categoryName: 'Rules',
    daysAgo: 15,
    asked: [4112, 'Our umpire blew it twice on Sunday. What would you tell the players?'],
    answers: [
      [
        4102,
        '<p>We talked about the press and the tackle <a href="{site}/drills/answers/Hockey/Attack-Defence/how-do-you-teach-a-press-that-does-not-fall-apart-after-one-52005.jsp">in this question</a>, have a look.</p>',
      ],
    ],
  },
  {
    title: 'Penalty corner routine for a team without a drag flicker',
    categoryName: 'Attack & Defence',
    daysAgo: 5,
    asked: [
      4115,
      'Nobody in my team can flick. We score one corner in fifteen. What would you practise?',
    ],
  },
  {
    title: 'Goalkeeper kickers for small feet, size 33 and below?',
    categoryName: 'Equipment',
    daysAgo: 40,
    viewed: 12,
    asked: [
      4113,
      'Our keeper is nine and swims in the smallest pair of the club. Who has found smaller ones?',
    ],
  },
  {
    title: 'Ninety minutes with two teams on one half: how do you share it?',
    daysAgo: 2,
    viewed: 9,
    asked: [
      4101,
      'From next month the under-14s and the under-16s train at the same time. Did you split the pitch, or the time?',
    ],
  },
  {
    title: 'Coordination ladder: before the ball or with the ball?',
    categoryName: 'Fitness',
    daysAgo: 120,
    viewed: 230,
    asked: [4116, 'Half of my staff say before, the other half with. I have one ladder.'],
    answers: [
      [4117, 'With the ball, always.'],
      [4114, 'Before it in January, with it from March. Their feet are colder than their heads.'],
    ],
  },
  {
    title: 'Subs every four minutes: who keeps the list?',
    categoryName: 'Team selection',
    daysAgo: 75,
    viewed: 88,
    asked: [4118, 'I coach, I write, and I forget somebody every match.'],
    answers: [
      [4102, 'The injured player. They see the whole match and feel part of it.'],
      [4112, 'Pairs. Each player has one partner, and the two change by themselves.'],
    ],
  },
  {
    title: 'What do you tell parents who coach from the sideline?',
    daysAgo: 700,
    viewed: 640,
    unlisted: true,
    asked: [4117, 'Two of them, very loud, and never of the same opinion.'],
    answers: [[4114, 'I gave them flags. Whoever holds a flag is an assistant and says nothing.']],
  },
];
