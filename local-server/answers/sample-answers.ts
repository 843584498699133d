/** A question of the coaches' forum with its answers. */
export interface Thread {
  /**
   * 52_000 plus the position of the question among all samples together, so it changes when
   * another is inserted before it.
   */
  threadId: number;
  sportCodeId: number;
  sportName: string;
  /** The sport's folder in addresses. */
  sportFolder: string;
  categoryName: string;
  title: string;
  /**
   * Samples start at 40 and rise by 17 a question: the third one has 40 + 2 * 17 = 74.
   */
  viewed: number;
  question: Message;
  /**
   * Empty, not undefined, for a sample without answers.
   */
  answers: Message[];
}

export interface Message {
  forumMessageId: number;
  authorId: number;
  /** HTML. */
  message: string;
  /** Epoch ms. */
  posted: number;
  /**
   * Attached content, one list for each kind of id. sampleThreads leaves all three empty.
   */
  practiceVariantIds: number[];
  customPracticeIds: number[];
  sessionEntityIds: number[];
  /** Somebody reported it. */
  flaggedAdvertisement?: boolean;
  flaggedInappropriate?: boolean;
  flaggedDuplicate?: boolean;
}

/**
 * The text is put into an HTML paragraph as it stands, so markup in it becomes part of the
 * message.
 */
type Words = [authorId: number, text: string];
interface Sample {
  title: string;
  asked: Words;
  answers?: Words[];
  /**
   * An age instead of a date, so the samples look equally recent whenever they are built.
   */
  daysAgo: number;
}

/**
 * 24 hours of 3,600,000 ms each.
 */
const DAY = 86_400_000;

const hockey: Sample[] = [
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
];

/**
 * Keyed by sport name. sampleThreads picks the entries by name, so a new sport also needs a row
 * with its id there.
 */
const others: Record<string, Sample[]> = {
  Netball: [
    {
      title: 'Footwork for shooters who land on both feet',
      asked: [
        4112,
        'They lose their step every time. Is there a drill that teaches a clean one-two landing?',
      ],
      answers: [
        [4102, 'Land in a hoop, then point with the free foot to where the ball goes next.'],
      ],
      daysAgo: 6,
    },
  ],
  Football: [
    {
      title: 'Pressing with eleven-year-olds: too early?',
      asked: [
        4117,
        'Our opponents build up from the back. Do you let this age group press as a team?',
      ],
      answers: [
        [
          4106,
          'One rule only: the nearest player goes, the next one covers. That they understand.',
        ],
      ],
      daysAgo: 12,
    },
  ],
};

/**
 * Builds new objects on each call, so a change to one result does not reach the next. The ids come
 * out the same each time, while the dates move with the clock.
 */
export function sampleThreads(): Thread[] {
  // Read once, so that the gaps between the questions are exact.
  const now = Date.now();
  // Shared by questions and answers and raised after use: the first question gets 880_000, its two
  // answers 880_001 and 880_002, the next question 880_003. This relies on question being filled
  // before answers below.
  let message = 880_000;
  const say = ([authorId, text]: Words, posted: number): Message => ({
    forumMessageId: message++,
    authorId,
    message: `<p>${text}</p>`,
    posted,
    practiceVariantIds: [],
    customPracticeIds: [],
    sessionEntityIds: [],
  });
  const sports: [id: number, name: string, list: Sample[]][] = [
    [1001, 'Hockey', hockey],
    [1002, 'Netball', others['Netball']],
    [1011, 'Football', others['Football']],
  ];
  // Flattened before numbering, so the index runs on across sports: after five hockey questions
  // the netball one has index 5 and threadId 52_005.
  return sports
    .flatMap(([sportCodeId, sportName, list]) =>
      list.map((sample) => ({ ...sample, sportCodeId, sportName })),
    )
    .map(({ title, asked, answers = [], daysAgo, ...sport }, index) => {
      // Answers follow in steps of one hour, the second two hours after the question. With daysAgo
      // 0 they would lie in the future.
      const posted = now - daysAgo * DAY;
      return {
        ...sport,
        sportFolder: sport.sportName,
        threadId: 52_000 + index,
        categoryName: 'General',
        title,
        viewed: 40 + index * 17,
        question: say(asked, posted),
        answers: answers.map((words, later) => say(words, posted + (later + 1) * 3_600_000)),
      };
    });
}
