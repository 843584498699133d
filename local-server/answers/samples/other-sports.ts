/*
 * Supplies the netball and football questions of the sample forum and those of the help centre, as
 * data without logic. While it loads, faq.ts looks up entries of support by their exact title and
 * throws if one is missing, so a title used there has to be changed in both places. Later,
 * reading.ts matches the same title against the support threads to build the address of a card.
 * One support answer links to the invitation question with the number 52302. That question is
 * third, at index 2, so new entries belong at the end of the list.
 */
import type { Sample } from './thread.ts';

/**
 * Spell a category as in CATEGORIES in categories.ts, because its id is made from its index there:
 * 'Team selection' has index 3, so for netball, sport 1002, the id is 1002 * 100 + 3 = 100203. An
 * entry may leave categoryName out, as the first and the last do. The last has no answers either,
 * which puts it under Unanswered in reading.ts and keeps it out of MostRecentlyAnswered. The
 * entries are not in order of age: they are 6, 18, 31, 55 and 4 days old.
 */
export const netball: Sample[] = [
  {
    title: 'Footwork for shooters who land on both feet',
    asked: [
      4112,
      'They lose their step every time. Is there a drill that teaches a clean one-two landing?',
    ],
    answers: [[4102, 'Land in a hoop, then point with the free foot to where the ball goes next.']],
    daysAgo: 6,
  },
  {
    title: 'How long should a warm-up be in an unheated hall?',
    categoryName: 'Fitness',
    asked: [4101, 'Six degrees last Thursday. Ten minutes were not enough.'],
    answers: [
      [4112, 'Fifteen, with a ball from the third minute on, and jackets until the tenth.'],
    ],
    daysAgo: 18,
  },
  {
    title: 'Two centres, one match: how do you share the bib?',
    categoryName: 'Team selection',
    asked: [4112, 'They are equally good, and best friends so far.'],
    answers: [
      [4102, 'Quarters one and three, two and four, and they choose who begins.'],
      [4118, 'One plays centre, the other wing attack, and they change at half-time.'],
    ],
    daysAgo: 31,
  },
  {
    title: 'Our defenders are called for contact when they jump. Ideas?',
    categoryName: 'Attack & Defence',
    asked: [4118, 'They jump forward, not up. I have tried telling them.'],
    answers: [[4112, 'Put a chair in front of them. Gently.']],
    daysAgo: 55,
  },
  {
    title: 'A game that ends the session and needs no explaining',
    asked: [4111, 'Five minutes left, everybody tired, nobody wants another rule.'],
    daysAgo: 4,
  },
];

/**
 * The same shape as the netball list. A single reply still needs two pairs of brackets, the outer
 * for the list of answers and the inner for the tuple of author id and text. Leave answers out
 * when nobody has replied, as in the last entry. The category 'Rules' has index 2 in CATEGORIES,
 * so for football, sport 1011, its id is 1011 * 100 + 2 = 101102. The authors 4106 and 4117 both
 * ask and answer here, so an author id says nothing about the role of a message; its place in
 * asked or answers does.
 */
export const football: Sample[] = [
  {
    title: 'Pressing with eleven-year-olds: too early?',
    asked: [
      4117,
      'Our opponents build up from the back. Do you let this age group press as a team?',
    ],
    answers: [
      [4106, 'One rule only: the nearest player goes, the next one covers. That they understand.'],
    ],
    daysAgo: 12,
  },
  {
    title: 'How do you rotate positions without losing every match?',
    categoryName: 'Team selection',
    asked: [4106, 'Everybody should play everywhere. The table says otherwise.'],
    answers: [
      [4117, 'One line at a time. This month the defenders change, next month the strikers.'],
    ],
    daysAgo: 28,
  },
  {
    title: 'Heading practice with soft balls: from what age?',
    categoryName: 'Rules',
    asked: [4117, 'The guidance of our league changed again this summer.'],
    daysAgo: 8,
  },
];

/** The help centre: questions about the app, answered by Kestrova. */
export const support: Sample[] = [
  {
    title: 'How do I share a folder with my assistant coach?',
    viewed: 512,
    daysAgo: 200,
    asked: [4114, 'He should see the plans but not change them.'],
    answers: [
      [
        4104,
        '<p>Open the folder and press the arrow at its top. Beside his name choose “Can View”.</p><p>If he is new here, we have written down <a href="{site}/drills/answers/Support/General/how-do-i-invite-somebody-who-has-no-account-yet-52302.jsp">how to invite somebody</a>.</p>',
      ],
    ],
  },
  {
    title: 'Where do I find the drills I looked at yesterday?',
    viewed: 340,
    daysAgo: 150,
    asked: [4111, 'I was at the pitch and had no time to save anything.'],
    answers: [[4104, 'At the top of the drills, under “Recently Viewed Drills”, for each sport.']],
  },
  {
    title: 'How do I invite somebody who has no account yet?',
    viewed: 201,
    daysAgo: 130,
    asked: [4116, 'My assistant does not use the app yet.'],
    answers: [
      [
        4104,
        'Share the folder all the same. The mail leads to the sign-up, and the folder waits there.',
      ],
    ],
  },
  {
    title: 'Can I print a plan without the coaching points?',
    viewed: 190,
    daysAgo: 90,
    asked: [4118, 'I hand the sheet to the players.'],
    answers: [
      [
        4107,
        'Yes, from a copy, but only at a computer: choose “Duplicate” in the menu of the plan, clear the coaching points and print that.',
      ],
    ],
  },
  {
    title: 'My video has been processing for an hour',
    viewed: 66,
    daysAgo: 12,
    asked: [4101, 'Twelve minutes long, filmed with the phone.'],
    answers: [
      [
        4104,
        'Long videos take their time. Once the upload is complete, you may close the app. The video plays as soon as it is ready.',
      ],
    ],
  },
  {
    title: 'Does the chalkboard work without a connection?',
    viewed: 30,
    daysAgo: 2,
    asked: [4113, 'Our ground is in a valley.'],
  },
  {
    title: 'What should I try first?',
    viewed: 803,
    daysAgo: 320,
    asked: [4103, 'I have five minutes before training.'],
    answers: [
      [
        4104,
        'Open “Drills”, choose a category and add three drills to your clipboard. That is your first plan: open the clipboard to print or share it.',
      ],
    ],
  },
  {
    title: 'How do I add another sport?',
    viewed: 418,
    daysAgo: 310,
    asked: [4112, 'I coach netball in the winter.'],
    answers: [[4104, 'Press the sport at the top of the page and choose “Manage Sports”.']],
  },
  {
    title: 'How do I build a session plan?',
    viewed: 655,
    daysAgo: 300,
    asked: [4115, 'So far I write mine on paper.'],
    answers: [
      [
        4107,
        'Choose “Plan”, on a phone “Create” and “Session Plan”. Give it a title, take a template and fill its blocks with drills.',
      ],
    ],
  },
  {
    title: 'How do I draw a drill of my own?',
    viewed: 377,
    daysAgo: 290,
    asked: [4116, 'Mine is in no book.'],
    answers: [
      [
        4107,
        'Choose “Create” and “Chalkboard”. Your drawing waits in your folders, ready for a plan.',
      ],
    ],
  },
  {
    title: 'How do I print a plan?',
    viewed: 512,
    daysAgo: 280,
    asked: [4118, 'I like to have it on paper at the pitch.'],
    answers: [
      [
        4107,
        'Open the menu of the plan and choose “Print / PDF”. You get a document that every printer takes. “Print Preview” shows it first.',
      ],
    ],
  },
  {
    title: 'What can I do without a connection?',
    viewed: 298,
    daysAgo: 270,
    asked: [4113, 'There is no signal at our ground.'],
    answers: [
      [
        4104,
        'Look at your drills once at home: what you have opened stays on your phone and opens again at the pitch. Searching, and what you have not opened yet, must wait for the connection.',
      ],
    ],
  },
  {
    title: 'How do I upload a video?',
    viewed: 264,
    daysAgo: 260,
    asked: [4111, 'I film my players with the phone.'],
    answers: [
      [
        4104,
        'Open a folder, press the plus and choose “Add File”. The video waits there, and you can put it into a plan like any drill.',
      ],
    ],
  },
  {
    title: 'How do I add a drill to a plan?',
    viewed: 240,
    daysAgo: 250,
    asked: [4114, 'I have found one that I like.'],
    answers: [
      [
        4107,
        'Open the menu of the drill and choose “Add to Clipboard”. What lies on your clipboard is your next plan. While you edit a plan at a computer, choose “Add to Session Plan” instead.',
      ],
    ],
  },
  {
    title: 'How do I share a plan?',
    viewed: 231,
    daysAgo: 240,
    asked: [4112, 'My assistant takes the second group.'],
    answers: [
      [
        4107,
        'Open the plan in your folders, press the menu with the three dots and choose “Share Plan”. You can send it by mail, or copy a link to it.',
      ],
    ],
  },
  {
    title: 'Where do I find my plans?',
    viewed: 222,
    daysAgo: 230,
    asked: [4116, 'I made one last week.'],
    answers: [[4104, 'In “Folders”. What you put on your clipboard is there, too.']],
  },
];
