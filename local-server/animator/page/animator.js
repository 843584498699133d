/* A small animation editor: two objects, each with a start and an end position. */
const SIZE = 50;
const FRAMES = 90;
const GROUND =
  '<rect width="600" height="400" fill="#2a86b8"/>' +
  '<g fill="none" stroke="#fff" stroke-width="2"><rect x="60" y="30" width="480" height="340"/>' +
  '<path d="M300 30V370M60 120A80 80 0 0 1 60 280M540 120A80 80 0 0 0 540 280"/></g>';
const SHAPES = [
  '<circle cx="25" cy="25" r="16" fill="#f89c0e" stroke="#fff" stroke-width="3"/>',
  '<circle cx="25" cy="25" r="8" fill="#fff" stroke="#323232" stroke-width="2"/>',
];
const MARKS = {
  btStop: '<path d="M15 15H31V31H15Z" fill="#fff"/>',
  btPlay: '<path d="M17 12L34 23L17 34Z" fill="#fff"/>',
};

const query = new URLSearchParams(location.search);
const field = (name) => Number(query.get(name));
const byId = (id) => document.getElementById(id);
const pitch = byId('pitch');
const state = byId('state');
let animatorId = field('animatorId');
let things = [
  { start: [150, 250], end: [430, 150] },
  { start: [180, 265], end: [500, 200] },
];
/** Runs once the animation is saved. */
let afterwards;

const picture = (inside, size = SIZE) =>
  `data:image/svg+xml;base64,${btoa(`<svg xmlns="http://www.w3.org/2000/svg" width="${size}" height="${size}">${inside}</svg>`)}`;

const image = (id, [x, y], href, size) =>
  `<image id="${id}" x="${x - size / 2}" y="${y - size / 2}" width="${size}" height="${size}" href="${href}"/>`;

const shown = () => document.querySelector('[name=time]:checked').value;

function draw(places = things.map((thing) => thing[shown()])) {
  pitch.innerHTML =
    GROUND +
    places
      .map((place, index) => image(`i${index + 1}`, place, picture(SHAPES[index]), SIZE))
      .join('');
}

/**
 * Returns the animation in the file format that the app plays: an SVG, followed by the positions in
 * each frame.
 */
function animation() {
  const items = things.map(({ start, end }, index) => {
    const frames = Array.from({ length: FRAMES + 1 }, (_, frame) => {
      const [x, y] = [0, 1].map(
        (axis) => start[axis] + ((end[axis] - start[axis]) * frame) / FRAMES,
      );
      return `{X:${x.toFixed(1)},Y:${y.toFixed(1)},S:1,A:0}`;
    });
    return `{Id:${index + 1},W:${SIZE},H:${SIZE},Frames:[${frames.join()}]}`;
  });
  const buttons = Object.entries(MARKS).map(([id, mark]) =>
    image(
      id,
      [23, 23],
      picture(`<circle cx="23" cy="23" r="22" fill="#1c1d26" opacity=".75"/>${mark}`, 46),
      46,
    ),
  );
  const shapes = things.map(({ start }, index) =>
    image(`i${index + 1}`, start, picture(SHAPES[index]), SIZE),
  );
  return (
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 600 400">${GROUND}${shapes.join('')}${buttons.join('')}` +
    `<script>var animationInfo = {OffsetX:0,OffsetY:0,TotalFrames:${FRAMES + 30},Items:[${items.join()}]};</script></svg>`
  );
}

/** Returns the first frame as a PNG. */
async function still() {
  const shapes = things.map(
    ({ start: [x, y] }, index) =>
      `<g transform="translate(${x - 25} ${y - 25})">${SHAPES[index]}</g>`,
  );
  const drawing = new Image(600, 400);
  drawing.src = `data:image/svg+xml;base64,${btoa(`<svg xmlns="http://www.w3.org/2000/svg" width="600" height="400">${GROUND}${shapes.join('')}</svg>`)}`;
  await drawing.decode();
  const canvas = Object.assign(document.createElement('canvas'), { width: 600, height: 400 });
  canvas.getContext('2d').drawImage(drawing, 0, 0);
  return canvas.toDataURL('image/png');
}

function postAction(action, more = {}) {
  const about = {
    animatorId,
    uaId: field('uaId'),
    folderId: field('folderId'),
    privateContent: query.get('privateContent') === 'true',
    sportId: field('sportId'),
  };
  parent.postMessage(JSON.stringify({ action, ...about, ...more }), location.origin);
}

async function save(then) {
  state.textContent = 'Saving…';
  afterwards = then;
  postAction('save', {
    title: byId('title').value || 'New animation',
    data: escape(JSON.stringify(things)),
    width: 600,
    height: 400,
    imageData: await still(),
    svgData: animation(),
  });
}

addEventListener('message', ({ origin, data }) => {
  if (origin !== location.origin) return;
  const message = JSON.parse(data);
  if (message.errorCode) {
    state.textContent = message.errorMessage;
    return;
  }
  animatorId = message.animatorId;
  if (message.action === 'open-complete') {
    byId('title').value = message.title ?? '';
    if (message.data) things = JSON.parse(message.data);
    state.textContent = '';
    draw();
  } else if (message.action === 'save-complete') {
    state.textContent = 'Saved';
    afterwards?.();
  }
});

pitch.addEventListener('pointerdown', (down) => {
  const thing = things[Number(/^i(\d)$/.exec(down.target.id)?.[1]) - 1];
  if (!thing) return;
  const move = ({ clientX, clientY }) => {
    const { x, y } = new DOMPoint(clientX, clientY).matrixTransform(pitch.getScreenCTM().inverse());
    thing[shown()] = [Math.round(x), Math.round(y)];
    state.textContent = '';
    draw();
  };
  // `draw` replaces the pressed object, and a finger's events would end with it.
  pitch.setPointerCapture(down.pointerId);
  pitch.addEventListener('pointermove', move);
  const stop = () => pitch.removeEventListener('pointermove', move);
  pitch.addEventListener('lostpointercapture', stop, { once: true });
});

for (const choice of document.querySelectorAll('[name=time]')) choice.onchange = () => draw();
byId('play').onclick = () => {
  const from = performance.now();
  const step = (now) => {
    const share = Math.min(1, Math.max(0, now - from) / 1500);
    draw(
      things.map(({ start, end }) =>
        start.map((value, axis) => value + (end[axis] - value) * share),
      ),
    );
    if (share < 1) requestAnimationFrame(step);
  };
  requestAnimationFrame(step);
};
byId('save').onclick = () => save();
byId('show').onclick = () => save(() => postAction('closeAndUpdate'));
byId('close').onclick = () => postAction('close');
draw();
postAction('open');
