import { SUPPORT, threads } from '../answers/answers.ts';
import type { Sport } from '../core/sample-sports.ts';
import { fitting } from '../search/fitting.ts';
import { drillsTitled } from '../search/found-drills.ts';
import type { Store } from '../store.ts';
import { drillsSpeakingOf, kindsOf, readQuestion, sameQuestion, type Subject } from './subject.ts';
import { newName, type Thread, type ToolCall } from './thread.ts';
import { type Link, linkTo, trueLinks } from './true-links.ts';

/** A question, with everything that the assistant needs to answer it. */
export interface Asked {
  question: string;
  /** What to call the user. */
  name: string;
  sport: Sport;
  /** "https://" and the name of the main host. */
  host: string;
  store: Store;
  /** The conversation so far. */
  thread: Thread;
  about: Subject;
}

/** The assistant replies with a text, asks the app to run tools first, or fails with a status. */
export type Turn = { text: string } | { calls: ToolCall[] } | { status: number; body: unknown };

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

const search = (what: string, topic = 'passing'): ToolCall =>
  call('search_kestrova', { query: `${topic} ${what}`.trim() });

/** The app sends this request by itself when no link in a reply works. */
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
  return ({ about, host, question, sport, store, thread }: Asked): Turn => {
    const links = trueLinks(store, sport, host)[kind]();
    const found =
      fitting(links, about.topic ?? thread.topic ?? '', ({ title }) => [title])[0] ?? links[0];
    if (!found) return { text: `I know of no ${word} for ${sport.PracticeSportName} yet.` };
    const isOrder = /\b(make|write|create|build|draw)\b/.test(question);
    const before = isOrder ? `I can't make a ${word} myself, but others have. ` : '';
    return {
      text: `${before}Have a look at this ${word}: ${link(found)}【4:0†source】. It is a good start.`,
    };
  };
}

/** Answers from the help centre, if it has a matching question. */
function help({ question, store }: Asked): Turn | undefined {
  const answered = threads(store).filter(
    ({ answers, sportCodeId }) => sportCodeId === SUPPORT && answers.length,
  );
  const said = sameQuestion(question, answered)?.answers[0].message;
  const text = said?.replaceAll('</p><p>', '\n\n').replace(/<[^>]+>/g, '');
  return text ? { text: `${text}\n\nThere is more in the help centre.` } : undefined;
}

function ten({ host, sport, store }: Asked): Turn {
  const { drills, plans } = trueLinks(store, sport, host);
  return { text: `Here are ten:\n\n${listed([...plans().slice(0, 3), ...drills()].slice(0, 10))}` };
}

function invitation({ sport, store }: Asked): string {
  const kinds = kindsOf(store, sport).slice(0, 3).join(', ');
  return `What do you want to practise${kinds && `: ${kinds}`}, or something else?`;
}

/** Says that it can't answer, and suggests something that it can do. */
function admission(asked: Asked): Turn {
  const { about, name, question, sport, store, thread } = asked;
  const library = `the ${sport.PracticeSportName.toLowerCase()} library`;
  const isAsked = question.endsWith('?') || isQuestion.test(question);
  if (!isAsked && !about.text) return { text: invitation(asked) };
  const known = isAsked
    ? `I can't answer that, ${name}. I only know what is in ${library}.`
    : `I found nothing for **${about.text}** in ${library}, ${name}.`;
  if (about.topic) {
    Object.assign(thread, { topic: about.topic, players: about.players, hasMore: true });
    return { text: `${known} There are drills for **${about.topic}**: shall I look for them?` };
  }
  if (thread.hasMore) return { text: `${known} Shall I go on with **${thread.topic}**?` };
  const kinds = kindsOf(store, sport);
  if (!kinds.length) return { text: known };
  // Suggest another category each time.
  const topic = kinds[(thread.messages.length >> 1) % kinds.length];
  Object.assign(thread, { topic, hasMore: true });
  return { text: `${known} Shall I look for **${topic}** instead?` };
}

/**
 * Has the app search for drills with the topic in their titles. Drills that only mention it are
 * listed here.
 */
function drillsAbout({ about, host, sport, store, thread }: Asked): Turn | undefined {
  const { topic, players } = about;
  if (!topic) return undefined;
  Object.assign(thread, { topic, players });
  if (drillsTitled(store, sport.SportCodeId, topic).length) {
    return { calls: [search('drills', topic)] };
  }
  const links = drillsSpeakingOf(store, sport, topic).map((drill) => linkTo(store, drill, host));
  return { text: best(links, thread) };
}

/** Lists three links at a time, and none twice in a conversation. */
function best(links: Link[], thread: Thread): string {
  const { topic, players, shown = [] } = thread;
  const about = topic ? ` for **${topic}**` : '';
  const left = links.filter(({ url }) => !shown.includes(url));
  const fresh = left.slice(0, 3);
  thread.hasMore = left.length > fresh.length;
  if (!fresh.length)
    return `That was all I found${about}. Tell me other words, and I will look again.`;
  thread.shown = [...shown, ...fresh.map(({ url }) => url)];
  const end = players
    ? `I can't search by numbers: look whether it suits your ${players}.`
    : 'Tell me how it goes!';
  return `This is the best of what I found${about}:\n\n${listed(fresh)}\n\n${end}`;
}

const isQuestion = /^(how|who|when|where|why|what(?! about)|which|is|are|may|does|do)\b/;
/** Matches a short message that begins with one of these words. */
const short = (beginnings: string) => new RegExp(`^(${beginnings})\\b[\\w\\s,]{0,20}[.!?]*$`);

/** Continues with the last topic if the question names no new one. */
const goOn = (asked: Asked): Turn | undefined =>
  drillsAbout(asked.about.text ? asked : { ...asked, about: asked.thread });

/**
 * The first entry that matches the question answers it. Those at the top are for testing the app.
 */
const SCRIPT: [words: RegExp, answer: (asked: Asked) => Turn | undefined][] = [
  [/links made up/, apology],
  [
    /^please fail/,
    () => ({ status: 500, body: { message: 'I have lost my whistle. Ask me again.' } }),
  ],
  [/^a page, please/, () => ({ status: 500, body: '<html><body>Bad gateway</body></html>' })],
  [/\binvent\b/, invented],
  [
    /\btwo tools\b/,
    ({ about }) => ({
      calls: [search('drills', about.topic), call('weather_at', { place: 'the pitch' })],
    }),
  ],
  [/^ten, please/, ten],
  [
    short('hi|hello|hey|good morning|good evening'),
    (asked) => ({ text: `Hello ${asked.name}! ${invitation(asked)}` }),
  ],
  [
    short('thanks|thank you|great|perfect'),
    ({ name }) => ({ text: `You are welcome, ${name}. Enjoy your session!` }),
  ],
  [short('no|nope'), () => ({ text: 'All right. Tell me when you need something else.' })],
  [
    /^(help|what can you do|who are you)\b/,
    (asked) => ({
      text: `I find drills, videos, plans, sketches and answers for you. ${invitation(asked)}`,
    }),
  ],
  [short('yes|yeah|yep|sure|ok|okay|please|go on|do it'), goOn],
  [/^(how|where|what|can|does)\b/, help],
  [/^(how(?! about)|where)\b/, admission],
  [
    /\bvideos?\b/,
    ({ about, thread }) => ({ calls: [search('videos', about.topic ?? thread.topic)] }),
  ],
  [/\b(drills?|more|others?|another)\b/, goOn],
  [/\bplans?\b/, one('plans', 'plan')],
  [/\bsketch(es)?\b/, one('sketches', 'sketch')],
  [
    /\banswers?\b/,
    // The app only accepts links to answers that a search has returned.
    (asked) => {
      const { about, thread } = asked;
      if (thread.topic && !about.topic) return one('answers', 'answer')(asked);
      Object.assign(thread, { topic: about.topic ?? 'passing', hasMore: false });
      return { calls: [search('', thread.topic)] };
    },
  ],
  [isQuestion, admission],
  [/(?:)/, drillsAbout],
];

export function answerTo(asked: Omit<Asked, 'about'>): Turn {
  const question = asked.question.toLowerCase().trim();
  const about = readQuestion(question, asked.store, asked.sport);
  const whole = { ...asked, question, about };
  for (const [words, answer] of SCRIPT) {
    const turn = words.test(question) && answer(whole);
    if (turn) return turn;
  }
  return admission(whole);
}

/**
 * Answers with the results of the tools, each a list in JSON. Results of the requested kind come
 * first.
 */
export function answerToResults(outputs: unknown[], thread: Thread): string {
  const question = thread.messages.findLast(({ role }) => role === 'user')?.content[0].text.value;
  const wantsAnswer = /\banswers?\b/i.test(question ?? '');
  const isWanted = ({ type, url }: Found) =>
    Number(wantsAnswer ? url.includes('/answers/') : type === 'drills');
  const found = outputs.flatMap(readList).sort((one, other) => isWanted(other) - isWanted(one));
  if (!found.length)
    return 'I searched, but found nothing that fits. Tell me other words, and I will look again.';
  return best(found, thread);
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
