/** "#" stands for the search term, "@" for the sport. */
const VIDEOS: [title: string, description: string][] = [
  ['@ #: five drills for a cold Tuesday', 'More at https://films.example/cold-tuesday'],
  ['@ # UNDER PRESSURE', 'Small squares, big decisions.'],
  ['How we coach # in @', 'A club evening, filmed from the roof.'],
  ['@ #, slow motion', 'Look at the feet, not at the ball.'],
  ['# for beginners', 'The first @ lesson of a whole season.'],
  ['# for large groups', 'Thirty players, one coach, one @ field.'],
  ['@: # with both hands tied', 'Not really. But look how far you get without talking.'],
  ['Ice @ #', 'Filmed at the rink.'],
  ['@ # from the stands', 'Somebody’s mother held the camera very still.'],
  ['Ten minutes of @ #', 'No words, only the drill.'],
  ['@ # in the rain', 'Everything is slower, and you see why.'],
  ['Is # overrated? A @ coach answers', 'Spoiler: no.'],
  ['@ # for under-tens', 'A game with dragons in it.'],
  ['The best of # 2025', 'Music and goals.'],
  ['@ # on half a pitch', 'The other half belonged to the juniors.'],
  ['@ warm-up with #', 'Eight minutes, no cones.'],
  ['@ #: common mistakes', 'All of them shown by the coach.'],
  ['@ # with a goalkeeper', 'Keepers pass, too.'],
  ['@ # and a match', 'First the idea, then the game.'],
  ['@ # by numbers', 'One, two, three, and somebody runs.'],
  ['@ # at home', 'A wall, a ball, ten minutes.'],
  ['@ # after the season', 'What is left when the legs are gone.'],
];

/**
 * Returns an id in the format of the video site, always the same one for a video. Its first letter
 * tells the sport.
 */
function idOf(text: string, sport: string): string {
  let number = 7;
  for (const letter of text) number = (number * 31 + letter.charCodeAt(0)) % 0x7fffffff;
  const initial = sport.replace(/^(Field|Ice) /, '')[0]?.toLowerCase() ?? 'k';
  return `${initial}v${number.toString(36).padStart(9, '0')}`.slice(0, 11);
}

/** Stands in for the video site's search. Stills are loaded from `origin`. */
export function videosAbout(query: string, origin: string) {
  const sport = /(?:Field |Ice )?\p{L}+$/u.exec(query)?.[0] ?? '';
  const term = query.slice(0, query.length - sport.length).trim();
  const written = (text: string) =>
    text.replaceAll('@', sport.replace('Field ', '')).replaceAll('#', term);
  const list = VIDEOS.map(([title, description]) => {
    const videoId = idOf(written(title), sport);
    return {
      id: { kind: 'youtube#video', videoId },
      snippet: {
        title: written(title),
        description: written(description),
        thumbnails: { default: { url: `${origin}/vi/${videoId}/hqdefault.jpg` } },
      },
    };
  });
  return { term, list };
}
