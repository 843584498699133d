import { support } from './other-sports.ts';
import type { Sample } from './thread.ts';

interface FaqItem {
  title: string;
  sportName?: string;
  /** The question in the help centre that this entry opens. */
  opens: Sample;
  vimeoId?: string;
}

/** Find it by title, because its index can change. */
function question(title: string): Sample {
  const found = support.find((sample) => sample.title === title);
  if (!found) throw new Error(`The help centre has no question "${title}"`);
  return found;
}

/** Returns the title under which the help centre shows a question, if it does. */
export const cardTitle = (title: string): string | undefined =>
  faqSections.flatMap(({ content }) => content).find(({ opens }) => opens.title === title)?.title;

/** Sections of the help centre. Videos are named by their number at the video host. */
export const faqSections: { heading: string; content: FaqItem[] }[] = [
  {
    heading: 'Getting started',
    content: [
      {
        title: 'Your first five minutes',
        sportName: 'Support',
        opens: question('What should I try first?'),
      },
      {
        title: 'Choose your sports',
        sportName: 'Support',
        opens: question('How do I add another sport?'),
      },
      {
        title: 'Invite your colleagues',
        sportName: 'Support',
        opens: question('How do I invite somebody who has no account yet?'),
      },
    ],
  },
  {
    heading: 'Plans and folders',
    content: [
      {
        title: 'Build a session plan',
        vimeoId: '910003',
        opens: question('How do I build a session plan?'),
      },
      {
        title: 'Share a folder',
        sportName: 'Support',
        opens: question('How do I share a folder with my assistant coach?'),
      },
      { title: 'Print a plan', sportName: 'Support', opens: question('How do I print a plan?') },
      {
        title: 'Draw your own drill',
        sportName: 'Support',
        opens: question('How do I draw a drill of my own?'),
      },
      {
        title: 'Upload a video',
        sportName: 'Support',
        opens: question('How do I upload a video?'),
      },
      {
        title: 'Work without a connection',
        sportName: 'Support',
        opens: question('What can I do without a connection?'),
      },
      {
        title: 'Find what you looked at',
        sportName: 'Support',
        opens: question('Where do I find the drills I looked at yesterday?'),
      },
    ],
  },
];
