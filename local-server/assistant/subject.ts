import { hasWords } from '../../src/app/core/search-words.ts';
import type { Sport } from '../core/sample-sports.ts';
import { categories, drillsOf, shortTitle } from '../drills/library.ts';
import type { SampleDrill } from '../drills/samples/sample-drill.ts';
import { fitting } from '../search/fitting.ts';
import { drillsTitled } from '../search/found-drills.ts';
import type { Store } from '../store.ts';

/** What a question is about. */
export interface Subject {
  topic?: string;
  /** "14 girls" */
  players?: string;
  /**
   * The longest phrase in the question, also if no drill matches it. Absent in "Some more, please".
   */
  text?: string;
}

const setOf = (...texts: string[]): Set<string> => new Set(texts.join(' ').split(' '));

const GRAMMAR =
  'a an the i me my we our you your it its this that these those some any few one ' +
  'to of for with without in on at from by and or but not no so then there here down something them ' +
  'is are am be was were do does did can could may might will would shall should have has had ' +
  'how what who when where why which long many much old big good best new more other next another ' +
  'begin start stop come comes next first last were again ' +
  'under over never always all every each only just too very small large numbers ' +
  'way ways improve better help fun week year years minute minutes ' +
  'please thanks thank yes hello hi need want like see';

/** Words that say nothing about a drill's topic, but that matter in questions about the app. */
const GENERAL =
  'find show give get look use make made ' +
  'drill drills exercise exercises answer answers forum question questions sketch sketches session sessions plan plans video videos film films idea ideas tool tools ' +
  'player players team teams girl girls boy boys child children kid kids coach match game games';

/** Words that say nothing about the topic, because they occur in most questions and drills. */
const IDLE = setOf(GRAMMAR, GENERAL);
const GRAMMAR_WORDS = setOf(GRAMMAR);
const GENERAL_WORDS = setOf(GENERAL);

/** Number words count as part of a topic only in a phrase such as "Five Against Two". */
const NUMBERS = new Set('two three four five six seven eight nine ten eleven twelve'.split(' '));

/**
 * Finds the topic of a question: the longest phrase that occurs in drills, preferably in their
 * titles.
 */
export function readQuestion(question: string, store: Store, sport: Sport): Subject {
  const name = sport.PracticeSportName.toLowerCase();
  const players = /\b\d+ (?:girls|boys|players|children|kids|adults)\b/.exec(question)?.[0];
  const parts = wordsOf(question.replace(name, ' . ')).flatMap(phrases);
  const ordered = parts.sort((a, b) => b.split(' ').length - a.split(' ').length);
  const topic =
    ordered.find((phrase) => drillsTitled(store, sport.SportCodeId, phrase).length) ??
    ordered.find((phrase) => phrase.length > 4 && drillsSpeakingOf(store, sport, phrase).length);
  return { ...(topic && { topic }), ...(players && { players }), text: ordered[0] };
}

/**
 * Splits a text into groups of words, separated by punctuation and numbers. "children's" becomes
 * "children".
 */
const wordsOf = (text: string): string[][] =>
  (text.replace(/['’]\p{L}*/gu, '').match(/\p{L}+(?:[ -]\p{L}+)*/gu) ?? []).map((part) =>
    part.split(/[ -]/),
  );

/** Words that mean the same in questions about the app. */
const SAME: [RegExp, string][] = [
  [/\b(session )?plans?\b|\bsessions?\b/g, 'plan'],
  [/\bvideos?\b/g, 'film'],
  [/\b(creat(e|ing)|build(ing)?|making)\b/g, 'make'],
];

/** Returns the words that tell one question about the app from another. */
function distinctiveWords(question: string): string[] {
  const text = SAME.reduce(
    (one, [word, other]) => one.replace(word, other),
    question.toLowerCase(),
  );
  return wordsOf(text)
    .flat()
    .filter((word) => word.length > 2 && !GRAMMAR_WORDS.has(word));
}

/**
 * Returns the known question about the app that contains all words of this one. If these are as
 * general as "plan", it must begin alike and hold no other words that matter: "Where are my plans?"
 * is neither "How do I print a plan?" nor "What plans are there?".
 */
export function sameQuestion<T extends { title: string }>(
  question: string,
  known: T[],
): T | undefined {
  const own = distinctiveWords(question);
  if (!own.length) return undefined;
  const isGeneral = (word: string) => GENERAL_WORDS.has(word);
  const [opening] = question.toLowerCase().split(' ');
  return known
    .filter(({ title }) => {
      const words = distinctiveWords(title);
      if (!hasWords(words.join(' '), own.join(' '))) return false;
      if (!own.every(isGeneral)) return true;
      return title.toLowerCase().startsWith(opening) && words.every(isGeneral);
    })
    .sort((a, b) => a.title.length - b.title.length)[0];
}

/** Returns all phrases of up to three words that neither begin nor end with an idle word. */
function phrases(words: string[]): string[] {
  return words.flatMap((_, start) =>
    [1, 2, 3]
      .map((length) => words.slice(start, start + length))
      .filter((run, index) => run.length === index + 1)
      .filter((run) => ![run[0], run.at(-1) ?? ''].some((word) => IDLE.has(word)))
      .filter((run) => run.length > 1 || !NUMBERS.has(run[0]))
      .map((run) => run.join(' '))
      .filter((run) => run.length > 2),
  );
}

/** Returns the drills that contain the phrase in their texts. */
export function drillsSpeakingOf(store: Store, sport: Sport, phrase: string): SampleDrill[] {
  const ofSport = drillsOf(store, sport.SportCodeId).filter(({ gone }) => !gone);
  const inRow = new RegExp(`\\b${phrase.split(' ').join('[ -]')}`, 'i');
  const textsOf = ({ title, description, coachingPoints }: SampleDrill) => [
    title,
    description,
    coachingPoints,
  ];
  return fitting(ofSport, phrase, textsOf).filter((drill) =>
    textsOf(drill).some((text) => inRow.test(text ?? '')),
  );
}

/** Returns the names of the sport's categories in lower case. */
export const kindsOf = (store: Store, sport: Sport): string[] =>
  categories(store)
    .filter((one) => one.sport === sport.PracticeSportName && one.catFolder)
    .map(({ catTitle }) => shortTitle(catTitle));
