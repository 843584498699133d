import type { Sample } from './thread.ts';
import { support } from './other-sports.ts';

interface FaqItem {
  title: string;
  sportName?: string;
  /** The question of the help centre that it opens. */
  opens: Sample;
  vimeoId?: string;
  imageUrl?: string;
}

const [sharing, lately, inviting, printing, film, offline, beginning, sports, planning, drawing] =
  support;

/** The help centre's own sections; films are told by their number at the film host. */
export const faqSections: { heading: string; content: FaqItem[] }[] = [
  {
    heading: 'Getting started',
    content: [
      { title: 'Your first five minutes', vimeoId: '910001', opens: beginning },
      { title: 'Choose your sports', sportName: 'Support', opens: sports },
      { title: 'Invite your colleagues', vimeoId: '910002', opens: inviting },
    ],
  },
  {
    heading: 'Plans and folders',
    content: [
      { title: 'Build a session plan', vimeoId: '910003', opens: planning },
      { title: 'Share a folder', vimeoId: '910004', opens: sharing },
      { title: 'Print a plan', sportName: 'Support', opens: printing },
      {
        title: 'Draw your own drill',
        vimeoId: '910005',
        imageUrl: '/vi/910005/hqdefault.jpg',
        opens: drawing,
      },
      { title: 'Upload a film', sportName: 'Support', opens: film },
      { title: 'Work without a connection', sportName: 'Support', opens: offline },
      { title: 'Find what you looked at', sportName: 'Support', opens: lately },
    ],
  },
];
