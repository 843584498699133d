/*
 * Checks which links of a message are taken as content and how the message reads afterwards. Each
 * table row runs through both functions, with the result of `contentLinkedIn` handed on to
 * `shownMessage`, as the message component does. A separate timing test compares one long input
 * with many short ones, to catch patterns that backtrack too much.
 */
import { expect, it } from 'vitest';
import { contentLinkedIn, shownMessage } from './message-links';

const SITE = 'kestrova.test';
const link = (address: string, text = 'this') => `<p>Try <a href="${address}">${text}</a></p>`;

// A row holds its name, the message, the lists expected to be filled and the HTML to be shown.
// `{}` stands for no content, and in those rows the message must come back unchanged.
it.each<[string, string, object, string]>([
  [
    'a plan',
    link(`https://www.${SITE}/drills/Hockey/sessionPlans/cold-night-4711.jsp`),
    { sessionIds: [4711] },
    '<p>Try <b>this</b></p>',
  ],
  [
    'a drill',
    link(`https://${SITE}/drills/Hockey/passing/give-and-go-H21.jsp`, 'here'),
    { practiceCodes: ['H21'] },
    '<p>Try <b>here</b></p>',
  ],
  [
    'a drill beside a question',
    link(`https://${SITE}/a/b/c/d-H21.jsp`) + link(`https://${SITE}/drills/answers/a/b/c-5.jsp`),
    { practiceCodes: ['H21'] },
    `<p>Try <b>this</b></p>${link(`https://${SITE}/drills/answers/a/b/c-5.jsp`)}`,
  ],
  [
    'a video',
    link('https://youtu.be/hK3gate7Run'),
    { videos: ['hK3gate7Run'] },
    '<p>Try <b>this</b></p>',
  ],
  [
    'a video whose link shows its address',
    link('https://youtu.be/hK3gate7Run', 'https://youtu.be/hK3gate7Run'),
    { videos: ['hK3gate7Run'] },
    '<p>Try <b>https://youtu.be/hK3gate7Run</b></p>',
  ],
  [
    'a video without a link, once',
    '<p>See https://youtu.be/hK3gate7Run, https://youtu.be/hK3gate7Run?si=a1 and <a href="here">here</a></p>',
    { videos: ['hK3gate7Run'] },
    '<p>See https://youtu.be/hK3gate7Run, https://youtu.be/hK3gate7Run?si=a1 and see attached</p>',
  ],
  [
    'another question',
    link(`https://${SITE}/drills/answers/Hockey/General/how-do-you-press-52005.jsp`),
    {},
    link(`https://${SITE}/drills/answers/Hockey/General/how-do-you-press-52005.jsp`),
  ],
  ...[
    'answers/Hockey/General/how-do-you-press-52005.jsp',
    'helpCenter/Support/General/a-7.jsp',
  ].map((page): [string, string, object, string] => [
    `"${page}" from the address bar`,
    link(`https://${SITE}/kv/app/${page}`),
    {},
    link(`https://${SITE}/kv/app/${page}`),
  ]),
  [
    'a mailed folder',
    link(`https://ham-${SITE}/app/index.jsp#folders/990101`),
    {},
    link(`https://ham-${SITE}/app/index.jsp#folders/990101`),
  ],
  [
    'a picture of ours',
    `<img src="https://${SITE}/upload/users/4101/board-2.png">`,
    {},
    `<img src="https://${SITE}/upload/users/4101/board-2.png">`,
  ],
  [
    'another site',
    link('https://league.example/a/b/c-d-1.jsp'),
    {},
    link('https://league.example/a/b/c-d-1.jsp'),
  ],
])('recognises the link in a message: %s', (_, message, linked, shown) => {
  const content = contentLinkedIn(message, SITE);
  // The row's lists override the empty ones. `{ practiceCodes: ['H21'] }` thus also demands that
  // no plan or video was found.
  expect(content).toEqual({ sessionIds: [], practiceCodes: [], videos: [], ...linked });
  expect(shownMessage(message, content, SITE)).toBe(shown);
});

it('reads one long run of brackets and dashes about as quickly as many short ones', () => {
  const timeFor = (texts: number, parts: number) => {
    const started = performance.now();
    for (let text = 0; text < texts; text++) {
      // Both inputs repeat the start of something that never completes: quotes and tags that
      // aren't closed, and a path without its ".jsp".
      contentLinkedIn(`www.${'(a'.repeat(4 * parts)} <a ${'href="'.repeat(parts)}`, SITE);
      contentLinkedIn(`https://${SITE}/${'-a/'.repeat(parts)}`, SITE);
    }
    return performance.now() - started;
  };
  // Both runs read 5000 parts in all: 100 texts of 50, then one of 5000. Linear time makes them
  // about equal. Quadratic time gives 100 × 50² = 250,000 against 5000² = 25,000,000, a factor of
  // 100, well over the 20 allowed. The extra 500 ms absorb noise when `short` is tiny.
  const short = timeFor(100, 50);
  // The time for a bad pattern grows with the square of the length.
  expect(timeFor(1, 5000)).toBeLessThan(20 * short + 500);
});
