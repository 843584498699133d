import type { Sport } from '../core/sample-sports.ts';
import { categories, drills, shortTitle, sportOf } from '../drills/library.ts';
import type { SampleDrill } from '../drills/samples/sample-drill.ts';
import { fitting } from '../search/fitting.ts';
import { foundDrills } from '../search/found-drills.ts';
import type { Store } from '../store.ts';

/** What a question is about, as far as the library knows of it. */
export interface Subject {
  topic?: string;
  /** "14 girls" */
  players?: string;
  /** What it names, known or not; nothing in "Some more, please". */
  words?: string;
}

/** They stand in every question, and in every drill. */
const IDLE = new Set(
  (
    'a an the i me my we our you your it its this that these those some any few one ' +
    'to of for with in on at from by and or but not no so then there here down something them ' +
    'is are am be was were do does did can could may might will would shall should have has had ' +
    'how what who when where why which long many much old big good best new more other next another ' +
    'begin start stop come comes next first last were again ' +
    'under over never always all every each only just too very small large numbers ' +
    'way ways improve better help fun week year years minute minutes ' +
    'please thanks thank yes hello hi need want like find show give get look use make made ' +
    'drill drills exercise exercises answer answers forum question questions sketch sketches session sessions plan plans video videos idea ideas tool tools ' +
    'player players team teams girl girls boy boys child children kid kids coach match game games'
  ).split(' '),
);

/** They say how many, except in a title like "Five Against Two". */
const NUMBERS = new Set('two three four five six seven eight nine ten eleven twelve'.split(' '));

/** The longest words in a row of which drills speak: in their titles, or else anywhere. */
export function readQuestion(question: string, store: Store, sport: Sport): Subject {
  const name = sport.PracticeSportName.toLowerCase();
  const players = /\b\d+ (?:girls|boys|players|children|kids|adults)\b/.exec(question)?.[0];
  const parts = wordsOf(question.replace(name, ' . ')).flatMap(phrases);
  const ordered = parts.sort((a, b) => b.split(' ').length - a.split(' ').length);
  const topic =
    ordered.find((phrase) => foundDrills(store, sport.SportCodeId, phrase).length) ??
    ordered.find((phrase) => phrase.length > 4 && drillsSpeakingOf(store, sport, phrase).length);
  return { ...(topic && { topic }), ...(players && { players }), words: ordered[0] };
}

/** The words of a text, those apart that a sign or a number parts; "children's" is read as "children". */
const wordsOf = (text: string): string[][] =>
  (text.replace(/['’]\p{L}*/gu, '').match(/\p{L}+(?:[ -]\p{L}+)*/gu) ?? []).map((part) =>
    part.split(/[ -]/),
  );

/** The question among some that asks for the same as this one. */
export function sameQuestion<T extends { title: string }>(
  question: string,
  known: T[],
): T | undefined {
  const own = wordsOf(question)
    .flat()
    .filter((word) => word.length > 2 && !IDLE.has(word));
  return fitting(known, own.join(' '), ({ title }) => [title]).sort(
    (a, b) => a.title.length - b.title.length,
  )[0];
}

/** All runs of up to three words that neither begin nor end with an idle one. */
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

/** Drills with the words next to each other in their texts. */
export function drillsSpeakingOf(store: Store, sport: Sport, phrase: string): SampleDrill[] {
  const ofSport = drills(store).filter(
    (drill) => !drill.gone && sportOf(store, drill).SportCodeId === sport.SportCodeId,
  );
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

/** The names of the sport's categories, in small letters. */
export const kindsOf = (store: Store, sport: Sport): string[] =>
  categories(store)
    .filter((one) => one.sport === sport.PracticeSportName && one.catFolder)
    .map(({ catTitle }) => shortTitle(catTitle));
