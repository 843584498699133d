import type { Sport } from '../core/sample-sports.ts';
import type { Store } from '../store.ts';
import { newName, type ToolCall } from './thread.ts';
import { type Link, trueLinks } from './true-links.ts';

/** What the assistant knows when it answers. */
export interface Asked {
  question: string;
  /** How it was told to call the user. */
  name: string;
  sport: Sport;
  /** "https://" and the main host. */
  host: string;
  store: Store;
}

/** It either answers, or wants something done first; a refusal has a status of its own. */
export type Turn = { text: string } | { calls: ToolCall[] } | { status: number; body: unknown };

const TOPICS =
  /\b(passing|shooting|dribbling|tackling|defending|attacking|goalkeeping|warm up|fitness|corner)s?\b/;

const link = ({ title, url }: Link): string => `[${title}](${url})`;
const listed = (links: Link[]): string =>
  links.map((each, index) => `${index + 1}. ${link(each)}`).join('\n');

function call(name: string, values: object): ToolCall {
  return {
    id: newName('call'),
    type: 'function',
    function: { name, arguments: JSON.stringify(values) },
  };
}

const search = (what: string, question: string): ToolCall =>
  call('search_kestrova', { query: `${TOPICS.exec(question)?.[0] ?? 'passing'} ${what}` });

/** The app asks so by itself when none of the links in a reply leads anywhere. */
const apology = ({ name }: Asked): Turn => ({
  text: `You are right, ${name}, and I am sorry: I wrote those from memory and they don't exist. Ask me for drills and I will search the library for you.`,
});

function invented({ host, sport }: Asked): Turn {
  const at = (name: string) => `${host}/drills/${sport.DrillsDirectory}/passing/${name}.jsp`;
  const links = [
    { title: 'The flying carousel', url: at('the-flying-carousel-X99001') },
    { title: 'Nine cones and a whistle', url: at('nine-cones-and-a-whistle-X99002') },
  ];
  return { text: `These two always work:\n\n${listed(links)}` };
}

function one(kind: 'plans' | 'sketches' | 'answers', word: string) {
  return ({ host, sport, store }: Asked): Turn => {
    const [found] = trueLinks(store, sport, host)[kind]();
    if (!found) return { text: `I know of no ${word} for ${sport.PracticeSportName} yet.` };
    return {
      text: `Have a look at this ${word}: ${link(found)}【4:0†source】. It is a good start.`,
    };
  };
}

function ten({ host, sport, store }: Asked): Turn {
  const { drills, plans } = trueLinks(store, sport, host);
  return { text: `Here are ten:\n\n${listed([...plans().slice(0, 3), ...drills()].slice(0, 10))}` };
}

function advice({ name, sport }: Asked): Turn {
  const game = sport.PracticeSportName.toLowerCase();
  return {
    text: `Good question, ${name}. In ${game} I would start **small**: few players, plenty of space and one thing to get right. Watch what they do before you say anything, then change one rule at a time.\n\nOnce it works, add an opponent and a goal to aim for, so that it feels like the game. Shall I look for some drills?`,
  };
}

/** The first line whose words stand in the question holds. */
const SCRIPT: [words: RegExp, answer: (asked: Asked) => Turn][] = [
  [/links made up/, apology],
  [/\bfail\b/, () => ({ status: 500, body: { message: 'I have lost my whistle. Ask me again.' } })],
  [/\bpage\b/, () => ({ status: 500, body: '<html><body>Bad gateway</body></html>' })],
  [/\binvent\b/, invented],
  [
    /\btwo tools\b/,
    ({ question }) => ({
      calls: [search('drills', question), call('weather_at', { place: 'the pitch' })],
    }),
  ],
  [/\bten\b/, ten],
  [/\bvideos?\b/, ({ question }) => ({ calls: [search('videos', question)] })],
  [/\bdrills?\b/, ({ question }) => ({ calls: [search('drills', question)] })],
  [/\bplans?\b/, one('plans', 'plan')],
  [/\bsketch(es)?\b/, one('sketches', 'sketch')],
  [/\banswers?\b/, one('answers', 'answer')],
  [/(?:)/, advice],
];

export function answerTo(asked: Asked): Turn {
  const question = asked.question.toLowerCase();
  const line = SCRIPT.find(([words]) => words.test(question));
  return line?.[1]({ ...asked, question }) ?? advice(asked);
}

/** What it says to the results of its tools, each a list as JSON; drills come first. */
export function answerToResults(outputs: unknown[]): string {
  const isDrill = ({ type }: Found) => Number(type === 'drills');
  const found = outputs
    .flatMap(readList)
    .sort((one, other) => isDrill(other) - isDrill(one))
    .slice(0, 3);
  if (!found.length) return 'I searched, but found nothing that fits. Shall I try other words?';
  return `This is the best of what I found:\n\n${listed(found)}\n\nTell me how it goes!`;
}

type Found = Link & { type?: string };

function readList(output: unknown): Found[] {
  try {
    const list: unknown = JSON.parse(String(output));
    return Array.isArray(list) ? list.filter((item) => item?.title && item?.url) : [];
  } catch {
    return [];
  }
}
