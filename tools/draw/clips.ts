/**
 * Creates the sample videos in local-server/samples/media: `npm run clips`, or with the names of
 * some. Needs ffmpeg. The app itself doesn't, because the videos are in the repository.
 */
import { execFile, spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdir } from 'node:fs/promises';
import { fileURLToPath } from 'node:url';
import { promisify } from 'node:util';
import { fieldOf, type PitchName } from '../../local-server/pictures/pitches.ts';
import {
  drawReel,
  REEL,
  type ReelVideo,
  reelSounds,
  reelStill,
} from '../../local-server/pictures/reel.ts';
import { colour, round } from '../../local-server/pictures/svg.ts';
import { Renderer, type Size } from './browser.ts';
import { type Actor, ballAt, type BallStep, drawActor, placeAt } from './motion.ts';
import { drawPool, poolClips } from './pool.ts';
import { type Camera, type Point3D, Scene } from './scene.ts';
import { cone, goalFrame, hoopPost, kit } from './things.ts';

/**
 * At 25 frames a second this makes 300 frames per video. The movements below are timed to fit,
 * with the last waypoints at 12 seconds or earlier.
 */
const SECONDS = 12;
/**
 * Used both to turn a frame number into seconds and to tell ffmpeg the speed of its input. The two
 * must agree, or movement and sound drift apart.
 */
const RATE = 25;
/** This video is also available in segments with a playlist, for streaming. */
const STREAMED = 'hockey-give-and-go';

/**
 * The camera lacks its middle and heading because pitchSide fills them in from the picture's size
 * and sky.
 */
interface Clip {
  size: Size;
  pitch: PitchName;
  camera: Omit<Camera, 'middle' | 'heading'>;
  /** Part of the picture's height above the horizon, from 0 to 1. */
  sky: number;
  /**
   * A function, because the things need the scene, which exists only once the clip is being made.
   */
  things: (scene: Scene) => string[];
  /**
   * The ball's steps refer to actors by their index here, so inserting or reordering actors means
   * renumbering the steps.
   */
  actors: Actor[];
  ball: { radius: number; fill: string; steps: BallStep[] };
  /** Times in seconds at which the ball is hit or caught. Without them the video is silent. */
  sounds?: number[];
}

/**
 * The common form to which pitch, pool and reel videos are brought, so that createVideo can treat
 * them alike.
 */
interface Video {
  size: Size;
  sounds?: number[];
  /** Draws things that don't move, behind all that do. */
  still?: string;
  draw(second: number): string;
}

const orange = kit(colour.action, colour.panel, 'mid');
const orange2 = kit(colour.action, colour.panel, 'light', '#80492a');
const blue = kit(colour.brand, colour.white, 'light', '#dcb05e');
const blue2 = kit(colour.brand, colour.white, 'dark');
const blue3 = kit(colour.brand, colour.white, 'mid');
const red = kit(colour.bad, colour.white, 'light', '#dcb05e');
const red2 = kit(colour.bad, colour.white, 'dark');
const red3 = kit(colour.bad, colour.white, 'mid', '#5a3a26');
const white = kit('#f4f4f4', colour.panel, 'dark');
const keeper = kit('#c8e04a', colour.panel, 'mid');
/** A fixed position without a player, such as the back of a net. */
const spot = (x: number, y: number): Actor => ({ kit: orange, way: [[0, x, y]] });
/**
 * The keys are the names accepted on the command line and the base names of the files. Times are
 * in seconds and positions in the scene's coordinates. Most players finish where they started, so
 * that the picture hardly jumps when a video repeats.
 */
const clips: Record<string, Clip> = {
  // Landscape format, with sound.
  'hockey-give-and-go': {
    size: { width: 640, height: 360 },
    pitch: 'hockey-full',
    camera: { from: [8.2, 13, 2.5], zoom: 540 },
    sky: 0.3,
    things: (scene) => [
      goalFrame(scene, [0, 27.5, 0], 3.66, 2.14, -1.2, 0.09),
      cone(scene, [13.4, 20.4, 0]),
      cone(scene, [5.2, 18.6, 0]),
    ],
    actors: [
      { kit: orange, stick: true, way: [[0, 14.5, 22], [1, 14.5, 22], [2.6, 12.2, 21.8], [3, 12, 21.8], [5.4, 6, 22.4], [6.9, 4.4, 23.4], [8.6, 4.4, 23.4], [11.6, 14.5, 22], [12, 14.5, 22]], acts: [[6.85, 'strike']] },
      { kit: orange2, stick: true, way: [[0, 9.4, 27.4], [3.4, 9.4, 27.4], [4.4, 8.8, 27], [8, 8.8, 27], [10, 9.4, 27.4]] },
      { kit: blue, stick: true, way: [[0, 9.6, 24.6], [2.4, 9.8, 24.4], [3.6, 10, 25.2], [6.6, 7, 25], [9, 7, 25], [11.4, 9.6, 24.6]] },
      { kit: keeper, way: [[0, 0.8, 27.5], [6, 0.8, 27.3], [7.2, 1.2, 26.6], [9, 0.8, 27.5]] },
      spot(-0.9, 28.5),
    ],
    ball: {
      radius: 0.08,
      fill: colour.white,
      steps: [
        { second: 0, with: 0 }, { second: 2.6, up: 0 }, { second: 3.4, with: 1 }, { second: 4.2, up: 0 },
        { second: 5.2, with: 0 }, { second: 7, up: 0.4 }, { second: 7.4, with: 4 },
      ],
    },
    sounds: [2.6, 3.4, 4.2, 5.2, 7, 7.4],
  },
  // Landscape format, silent.
  'football-third-player': {
    size: { width: 640, height: 360 },
    pitch: 'football-full',
    camera: { from: [10, 18.5, 2.6], zoom: 520 },
    sky: 0.28,
    // The goal is placed at x 0 and the fixed position, actor 5, at x -1. The last ball step uses
    // that actor, which takes the shot past the goal line.
    things: (scene) => [goalFrame(scene, [0, 34, 0], 7.32, 2.44, -1.8, 0.1), cone(scene, [15.5, 25, 0])],
    actors: [
      { kit: red, way: [[0, 17, 29], [1.4, 16, 29], [3, 16, 29], [6, 12, 29], [9, 12, 29], [12, 17, 29]] },
      { kit: red2, way: [[0, 11, 32], [2, 11.6, 31.6], [3.6, 11.6, 31.6], [9, 11, 32], [12, 11, 32]] },
      { kit: red3, way: [[0, 13.4, 25.4], [2.4, 13.4, 25.4], [4.6, 7, 26.4], [6, 5, 28], [8, 5, 28], [11.6, 13.4, 25.4]] },
      { kit: blue, way: [[0, 9.4, 31], [2.6, 10.4, 31], [6, 7.4, 30], [9, 7.4, 30], [12, 9.4, 31]] },
      { kit: keeper, way: [[0, 0.9, 34], [5.6, 0.9, 33.4], [6.6, 1.1, 32.4], [9, 0.9, 34]] },
      spot(-1, 35.4),
    ],
    ball: {
      radius: 0.13,
      fill: colour.white,
      steps: [
        { second: 0, with: 0 }, { second: 1.8, up: 0 }, { second: 2.6, with: 1 }, { second: 3.4, up: 0 },
        { second: 4.4, with: 2 }, { second: 6.1, up: 0.7 }, { second: 6.7, with: 5 },
      ],
    },
  },
  // 4:3 format.
  'rugby-hands-along-the-line': {
    size: { width: 480, height: 360 },
    pitch: 'rugby-full',
    camera: { from: [40, 20, 2.4], zoom: 440 },
    sky: 0.3,
    // The cones stand 5.4 to either side of x 40, which is also the camera's x, so the middle one
    // is straight ahead.
    things: (scene) => [cone(scene, [45.4, 27, 0]), cone(scene, [40, 27, 0]), cone(scene, [34.6, 27, 0])],
    actors: [
      { kit: blue, way: [[0, 45, 29], [0.8, 45, 29], [7, 35.4, 29], [8.4, 35, 29], [12, 45, 29]] },
      { kit: blue2, way: [[0, 46.4, 31.4], [0.9, 46.4, 31.4], [7.2, 37, 31.4], [8.4, 36.6, 31.4], [12, 46.4, 31.4]] },
      { kit: blue3, way: [[0, 47.8, 34], [1, 47.8, 34], [7.4, 38.6, 34], [8.4, 38.2, 34], [12, 47.8, 34]] },
    ],
    ball: {
      radius: 0.15,
      fill: colour.white,
      steps: [
        { second: 0, with: 0, height: 1.1 }, { second: 2.4, up: 0.3 }, { second: 3, with: 1, height: 1.1 },
        { second: 4.4, up: 0.3 }, { second: 5, with: 2, height: 1.1 }, { second: 9, up: 1.4 }, { second: 10, with: 0, height: 1.1 },
      ],
    },
    sounds: [3, 5, 10],
  },
  // Portrait format, as filmed with a phone.
  'netball-shot': {
    size: { width: 360, height: 640 },
    pitch: 'netball-full',
    camera: { from: [2.6, -0.6, 1.8], zoom: 640 },
    sky: 0.5,
    // Actors 3 and 4 share one x and y. The ball is with the first at height 3.05 and with the
    // second at 0.13 half a second later, so it falls straight down before bouncing on to actor 5.
    things: (scene) => [hoopPost(scene, [0.5, 7.6, 0]), cone(scene, [3.4, 4.2, 0])],
    actors: [
      { kit: orange2, way: [[0, 4, 6.2], [2, 4, 6.2], [3, 4, 6.2], [12, 4, 6.2]], acts: [[1.7, 'throw']] },
      { kit: orange, way: [[0, 3.4, 9], [1, 3.4, 9], [2.4, 2.5, 7.6], [8, 2.5, 7.6], [10.6, 3.4, 9], [12, 3.4, 9]], acts: [[4.2, 'throw'], [4.65, 'throw'], [5.1, 'throw']] },
      { kit: white, way: [[0, 2.2, 9.4], [1.6, 2.2, 9.4], [3.2, 1.5, 8.6], [8, 1.5, 8.6], [11, 2.2, 9.4]] },
      spot(0.32, 7.6),
      spot(0.32, 7.6),
      spot(1, 6.8),
    ],
    ball: {
      radius: 0.13,
      fill: colour.white,
      steps: [
        { second: 0, with: 0, height: 1.2 }, { second: 2, up: 0.5 }, { second: 2.7, with: 1, height: 1.3 },
        { second: 4.3, with: 1, height: 1.95 }, { second: 4.8, up: 0.9 }, { second: 5.8, with: 3, height: 3.05 },
        { second: 5.81, up: 0 }, { second: 6.3, with: 4, height: 0.13 }, { second: 6.31, up: 0.5 }, { second: 7, with: 5, height: 0.13 },
      ],
    },
    sounds: [2.7, 6.3, 7],
  },
  // A video in the drills library.
  'football-slalom': {
    size: { width: 640, height: 360 },
    pitch: 'grass',
    camera: { from: [12, 0, 2.2], zoom: 560 },
    sky: 0.3,
    // The cones are 2 apart along y 8. The red player reaches their x values at 1.8, 2.8 and so on
    // up to 6.8 seconds, with y switching between 7.2 and 8.8, so he passes them on alternate
    // sides. Moving a cone means moving his waypoint too.
    things: (scene) => [17, 15, 13, 11, 9, 7].map((x) => cone(scene, [x, 8, 0])),
    actors: [
      { kit: red, way: [[0, 19, 8], [0.8, 19, 8], [1.8, 17, 7.2], [2.8, 15, 8.8], [3.8, 13, 7.2], [4.8, 11, 8.8], [5.8, 9, 7.2], [6.8, 7, 8.8], [7.8, 5, 8], [8.6, 5, 8], [12, 19, 10.4]] },
      { kit: blue, way: [[0, 19.4, 10.6], [6, 19.4, 10.6], [7, 19, 8.6], [12, 19, 8.2]] },
    ],
    ball: { radius: 0.13, fill: colour.white, steps: [{ second: 0, with: 0 }] },
    sounds: [1.3, 2.3, 3.3, 4.3, 5.3, 6.3, 7.3],
  },
}; // prettier-ignore

const options = (text: string): string[] => text.split(' ');
/**
 * The -y overwrites existing files without asking, which matters because standard input may be
 * carrying frames. As options splits at spaces, values that may contain one, such as file paths,
 * are passed as separate array items instead.
 */
const quiet = options('-y -loglevel error');
const wanted = process.argv.slice(2);
/**
 * The final slash is needed: without it, a name resolved against this URL would replace the last
 * folder instead of going into it.
 */
const folder = new URL('../../local-server/samples/media/', import.meta.url);
/**
 * Rejects when the command exits with an error, so a failed conversion stops the script.
 */
const run = promisify(execFile);
await mkdir(folder, { recursive: true });
const renderer = await Renderer.start();
// The work starts here, before the functions below are reached. That works because function
// declarations are hoisted; a const declared further down would not be initialised yet. Videos are
// made one after another with the same renderer.
for (const [name, clip] of Object.entries(clips)) {
  if (isWanted(name)) await createVideo(name, await pitchSide(clip));
}
for (const [name, clip] of Object.entries(poolClips)) {
  const { size, sounds } = clip;
  if (isWanted(name)) await createVideo(name, { size, sounds, draw: (at) => drawPool(clip, at) });
}
// Object.keys returns plain strings, so the cast restores the names that drawReel and reelSounds
// accept.
for (const name of Object.keys(reelSounds) as ReelVideo[]) {
  const sounds = reelSounds[name];
  const draw = (second: number) => drawReel(name, second);
  if (isWanted(name)) await createVideo(name, { size: REEL, sounds, still: reelStill(), draw });
}
await renderer.stop();

/**
 * Without arguments everything is made. Names must match exactly and have no file ending; an
 * unknown one simply selects nothing.
 */
function isWanted(name: string): boolean {
  return !wanted.length || wanted.includes(name);
}

/**
 * Draws the still background once and returns a function for the moving part, so the field isn't
 * redrawn for each of the 300 frames. With sky 0.3 and height 360 the horizon is at 108, and the
 * scene gets 320, 108 as its middle for a width of 640.
 */
async function pitchSide(clip: Clip): Promise<Video> {
  const { width, height } = clip.size;
  const horizon = clip.sky * height;
  const scene = new Scene({ ...clip.camera, heading: 90, middle: [width / 2, horizon] });
  return {
    size: clip.size,
    sounds: clip.sounds,
    still: await ground(clip, scene, horizon),
    draw: (second) => moving(clip, scene, second),
  };
}

/**
 * Encodes the frames to MP4 first and derives the other formats from that file, so the order of
 * the steps matters and the frames are rendered just once.
 */
async function createVideo(name: string, { size, still = '', draw, sounds }: Video): Promise<void> {
  const frames = renderer.frames(size, still, SECONDS * RATE, (frame) => draw(frame / RATE));
  // Encoding protects the percent sign in '-%d.m4s'. It becomes %25 in the URL and fileURLToPath
  // turns it back, so ffmpeg receives its numbering pattern intact. Unencoded, %d would be a
  // malformed escape.
  const file = (ending: string) =>
    fileURLToPath(new URL(encodeURIComponent(name + ending), folder));
  const [mp4, webm, poster] = ['.mp4', '.webm', '.jpg'].map(file);
  // Options before an -i describe that input and those after the last one the output, so the order
  // counts. The frames arrive as PNG images on standard input. The yuv420p format suits common
  // players but needs an even width and height. With -g 100 there is a key frame at least every 4
  // seconds, which the segments below rely on.
  await record(frames, [
    ...options(`-f image2pipe -r ${RATE} -c:v png -i -`),
    ...(sounds ? ['-f', 'lavfi', '-i', soundtrack(sounds)] : []),
    ...options('-c:v libx264 -preset veryslow -g 100 -crf 27 -pix_fmt yuv420p'),
    ...options(sounds ? '-c:a aac -b:a 48k -ac 1' : '-an'),
    ...options(`-movflags +faststart -t ${SECONDS}`),
    mp4,
  ]);
  // A bit rate of 0 makes VP9 aim for the constant quality given by -crf. The sound is encoded
  // again as Opus because WebM doesn't take AAC.
  const vp9 = options(`-c:v libvpx-vp9 -crf 42 -b:v 0 ${sounds ? '-c:a libopus -b:a 32k' : '-an'}`);
  await run('ffmpeg', [...quiet, '-i', mp4, ...vp9, webm]);
  // The poster is the single frame at 6.9 seconds, so a change to a clip's timing also changes
  // what its poster shows. With -ss before -i, ffmpeg seeks in the input rather than decoding
  // everything up to that point.
  await run('ffmpeg', [
    ...quiet,
    '-ss',
    '6.9',
    '-i',
    mp4,
    ...options('-frames:v 1 -q:v 5'),
    poster,
  ]);
  if (name !== STREAMED) return;
  const pieces = ['-hls_segment_filename', file('-%d.m4s')];
  // Copying avoids another encoding, but segments can then start only at key frames. Four seconds
  // match the 100 frames between them, which divides 12 seconds into three parts. The start file
  // has a bare name because ffmpeg places it beside the playlist.
  const playlist = options(
    `-c copy -hls_time 4 -hls_playlist_type vod -hls_segment_type fmp4 -hls_fmp4_init_filename ${name}-start.m4s`,
  );
  await run('ffmpeg', [...quiet, '-i', mp4, ...playlist, ...pieces, file('.m3u8')]);
}

/** Sends the frames of a video to ffmpeg. */
async function record(frames: AsyncIterable<Buffer>, command: string[]): Promise<void> {
  const ffmpeg = spawn('ffmpeg', [...quiet, ...command], { stdio: ['pipe', 'inherit', 'inherit'] });
  // Listens before any frame is written, so the event can't be missed if ffmpeg ends early. The
  // promise also rejects if the program can't be started.
  const done = once(ffmpeg, 'close');
  for await (const frame of frames) {
    // A false result means the buffer is full. Waiting for it to drain keeps frames from piling up
    // in memory when ffmpeg encodes more slowly than they are drawn.
    if (!ffmpeg.stdin.write(frame)) await once(ffmpeg.stdin, 'drain');
  }
  // Closing the input tells ffmpeg that no more frames follow; it would otherwise wait, and so
  // would the next line.
  ffmpeg.stdin.end();
  const [code] = await done;
  if (code) throw new Error(`ffmpeg ended with ${code}`);
}

/** Draws everything that doesn't move: the sky, the field and the things on it. */
async function ground(
  { size, pitch, things }: Clip,
  scene: Scene,
  horizon: number,
): Promise<string> {
  const { width, height } = size;
  const field = fieldOf(pitch);
  // The 81 points have 80 gaps, so the last one falls exactly on the right edge. Two sine waves
  // vary the height between 0.053 and 0.109 of the picture, about 19 to 39 pixels at a height of
  // 360. Nothing is random, so the tree line is the same on each run.
  const trees = Array.from({ length: 81 }, (_, index) => {
    const tall = 0.075 + 0.022 * Math.sin(index / 4.1) + 0.012 * Math.abs(Math.sin(index * 0.9));
    return `L${round((width * index) / 80)} ${round(horizon - tall * height)}`;
  });
  // Later items cover earlier ones, so this order runs from back to front. The sky reaches one
  // pixel below the horizon to avoid a visible seam, and the ground hides the excess.
  return [
    `<defs><linearGradient id="sky" x2="0" y2="1"><stop offset="0" stop-color="#7fc4e3"/><stop offset="1" stop-color="#dff1f8"/></linearGradient></defs>`,
    `<rect width="${width}" height="${round(horizon + 1)}" fill="url(#sky)"/>`,
    `<path d="M0 ${horizon}${trees.join('')}L${width} ${horizon}Z" fill="#4b8a63"/>`,
    `<rect y="${horizon}" width="${width}" height="${height}" fill="${field.surface.surround}"/>`,
    await scene.field(field, renderer, 0.1),
    ...things(scene),
  ].join('');
}

/** Draws the players and the ball, the most distant first. */
function moving({ actors, ball }: Clip, scene: Scene, second: number): string {
  const at = ballAt(ball.steps, actors, second);
  const [x, y] = scene.project(at);
  // Projecting the same place at height 0 gives the ball's shadow, which stays on the floor while
  // the ball rises.
  const [, floor] = scene.project([at[0], at[1], 0]);
  // The size shrinks with distance: a radius of 0.13 at zoom 520 and depth 13 gives 5.2 pixels.
  // The minimum of 2 keeps a distant ball visible.
  const r = Math.max(2, (ball.radius * scene.camera.zoom) / scene.depth(at));
  // The centre is kept at least 0.8 of the radius above the floor line, as a smaller y is higher
  // up. With the floor at 200 and a radius of 5, a ball on the ground is drawn at 196 instead of
  // half sunk.
  const drawnBall = `<ellipse cx="${x}" cy="${floor}" rx="${round(r)}" ry="${round(r * 0.35)}" fill="#1c1d26" opacity=".35"/><circle cx="${x}" cy="${round(Math.min(y, floor - r * 0.8))}" r="${round(r)}" fill="${ball.fill}" stroke="#323232" stroke-width=".6"/>`;
  // Drops the fixed positions, which have a single waypoint. A player who stands still therefore
  // needs at least three waypoints to be drawn, like the first one in the netball clip.
  const seen = actors
    .filter((actor) => actor.way.length > 2)
    .map((actor): { at: Point3D; drawn: string } => {
      const [px, py] = placeAt(actor.way, second);
      return { at: [px, py, 0], drawn: drawActor(scene, actor, second) };
    });
  // The ball is sorted among the players, so it can pass behind one and in front of another. At
  // equal depth it is drawn last, because the sort keeps the original order.
  return [...seen, { at, drawn: drawnBall }]
    .sort((a, b) => scene.depth(b.at) - scene.depth(a.at))
    .map(({ drawn }) => drawn)
    .join('');
}

/** Returns the sound: a whistle at the start, a knock for each hit, and wind. */
function soundtrack(knocks: number[]): string {
  // The whistle sounds at 0.3 and again at 9.2 seconds, for 0.45 seconds each time. Outside those
  // times between() is 0 and silences the tone.
  const whistle = [0.3, 9.2].map(
    (at) => `between(t,${at},${at + 0.45})*0.18*sin(2*PI*(2900+60*sin(2*PI*28*t))*t)`,
  );
  // Each knock is a tone of 190 Hz that fades quickly, to about 2 percent after 0.1 seconds. gte()
  // mutes it before its time, and max() stops the exponential from growing huge until then.
  const hits = knocks.map((at) => `gte(t,${at})*exp(-38*max(0,t-${at}))*0.5*sin(2*PI*190*t)`);
  // The quotes keep ffmpeg from reading the commas in the formulas as separators between filters.
  // The duration equals the video's.
  return `aevalsrc='${[...whistle, ...hits, '0.006*(random(0)-0.5)'].join('+')}':s=24000:d=${SECONDS}`;
}
