import { expect, it } from 'vitest';
import { textEntries, textsOf } from './plan-texts';

it.each([
  [{}, ['title', 'purpose']],
  [{ longStory: 'Long' }, ['title', 'purpose', 'longStory']],
  [{ shortStory: 'Short' }, ['publicTitle', 'shortStory']],
  [{ shortStory: 'Short', longStory: 'Long' }, ['publicTitle', 'shortStory', 'longStory']],
])('a plan with %o can be edited in the fields %j', (plan, names) => {
  const texts = textsOf({ sessionEntityId: 1, title: 'Corners', ...plan });
  expect(textEntries(texts).map(({ name }) => name)).toEqual(names);
});
