/*
 * Tests which slides a sport gets, how their pictures fall back and how stored progress maps to a
 * slide. The functions under test are pure, so plain objects are enough and no Angular setup is
 * needed.
 */
import { expect, it } from 'vitest';
import { onboardingStep } from './onboarding-step';
import { pictureSports, slidesOf } from './slide-list';

const hockey = {
  drillsDirectory: 'Hockey',
  drillsBoast: '700+',
  plansBoast: '120+',
  fullSport: true,
};
const pictures = { plan: 'Hockey', mail: 'Hockey' };
/**
 * Each case changes only the fields it is about. The label stands for the translated name, which
 * differs from the folder name for ice hockey.
 */
const slides = (sport: Partial<typeof hockey>) => {
  const whole = { ...hockey, ...sport };
  const label = whole.drillsDirectory.replace('iceHockey', 'Ice Hockey');
  return slidesOf(whole, label, pictures, 'https://site', false);
};

it.each([
  [{}, '1 2 3 4 5 6', '700+ Hockey Drills', '120+ Hockey Session Plans'],
  [
    { drillsDirectory: 'iceHockey' },
    '1 2 3 4 5',
    '700+ Ice Hockey Drills',
    '120+ Ice Hockey Session Plans',
  ],
  [{ drillsBoast: 'Sample' }, '1 2 3 4 5 6', 'Discover Drills', '120+ Hockey Session Plans'],
  [{ plansBoast: 'undefined' }, '1 2 3 4 5 6', '700+ Hockey Drills', 'Session Plans'],
  [
    { drillsDirectory: 'Agility' },
    '1 2 3 4 5',
    '700+ Agility Drills',
    '120+ Agility Session Plans',
  ],
  [
    { drillsDirectory: 'Agility', fullSport: false },
    '1 3 4 5',
    '700+ Agility Drills',
    'Plan your Coaching',
  ],
])('returns the right slides for a sport with %o', (sport, steps, first, second) => {
  const list = slides(sport);
  expect(list.map(({ step }) => step).join(' ')).toBe(steps);
  // Titles are compared after filtering, so without step 2 the second title is that of step 3.
  expect(list.slice(0, 2).map(({ title }) => title)).toEqual([first, second]);
});

it('keeps the pictures of the previous sport if the new one has none', () => {
  // Rugby has both kinds of picture and Volleyball only the one for mail, so just that one
  // changes.
  const first = pictureSports({ drillsDirectory: 'Rugby' }, { plan: 'Hockey', mail: 'Hockey' });
  expect(pictureSports({ drillsDirectory: 'Volleyball' }, first)).toEqual({
    plan: 'Rugby',
    mail: 'Volleyball',
  });
});

/**
 * Four titles and the two fixed slides give a count of 6, so "8" is capped at 6. Positions 5 and 6
 * have no title here and get the default.
 */
const titles = ['drills', 'plan', 'connect', 'app'];

it.each([
  ['3', 3, 'connect'],
  ['5', 5, 'What people say?'],
  ['end', 6, 'What people say?'],
  ['8', 6, 'What people say?'],
  [2, 2, 'plan'],
])('returns the slide for the stored progress %o', (stored, position, title) => {
  // Progress is an object when it comes from the store and a plain number when it was just set, so
  // both forms are covered.
  const progress = typeof stored === 'number' ? stored : { value: stored };
  expect(onboardingStep(progress, titles)).toEqual({ position, count: 6, title });
});
