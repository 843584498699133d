import {
  attack,
  ball,
  cone,
  coneBox,
  defend,
  diagram,
  dribble,
  goal,
  keeper,
  neutral,
  pass,
  ring,
  row,
  run,
  shot,
  zone,
} from '../../pictures/diagram.ts';
import type { SportLibrary } from './sample-drill.ts';

export const hockey: SportLibrary = {
  sport: 'Hockey',
  letter: 'H',
  firstId: 21_001,
  categories: [
    { type: 'mainHeading', catTitle: 'Technique' },
    {
      catTitle: 'Passing & Receiving',
      catFolder: 'passing-and-receiving',
      description: 'Push, slap and receive on the move, alone and under pressure.',
      drills: [
        {
          title: 'Give and Go into the Circle',
          featured: true,
          setup: `Half a pitch with a goalkeeper. Player A starts on the 23 m line with a ball, player B stands 10 m ahead at the top of the circle. One defender works between them.`,
          description: `A passes to B and runs past the defender without slowing down.
B plays the ball back first time into the space in front of A.
A takes the ball over the circle line at speed and shoots within two touches.
Change roles after every shot; the next pair starts on the coach's call.`,
          coachingPoints: `- Pass firmly to the right foot of the receiver, so that the ball comes back without a stop.
- Run before the ball has arrived: the first three steps beat the defender.
- B opens the body to see both the ball and the runner.
- First touch goes forwards, never back towards the defender.`,
          progression: `Let the defender start level with A, then let B choose between the return pass and a turn to shoot.`,
          diagram: diagram(
            'hockey-half',
            attack(40, 62, 'A'),
            attack(76, 46, 'B'),
            defend(56, 46),
            keeper(60, 10),
            ball(43, 64),
            pass([40, 62], [76, 46]),
            run([40, 62], [34, 44], [46, 30]),
            pass([76, 46], [46, 30]),
            shot([46, 30], [60, 8]),
          ),
        },
      ],
    },
  ],
};
void [cone, coneBox, dribble, goal, neutral, ring, row, zone];
