/*
 * Plays the library's older animations, which were converted from another format. Its one format is
 * "pictures-1": pictures over a background, with a place for each in every frame. On anything else it
 * fails, so that the app shows the drill's still instead of an empty box.
 */
(() => {
  const SVG = 'http://www.w3.org/2000/svg';
  const PICTURE = /^data:image\/(?:png|jpeg|gif|webp|svg\+xml);base64,/;

  function draw(name, attributes) {
    const element = document.createElementNS(SVG, name);
    for (const [key, value] of Object.entries(attributes)) element.setAttribute(key, String(value));
    return element;
  }

  function image(address, width, height) {
    if (!PICTURE.test(address)) throw new TypeError('The animation holds no such picture.');
    return draw('image', { href: address, width: Number(width), height: Number(height) });
  }

  class Stage {
    constructor(holder, animation) {
      if (animation?.format !== 'pictures-1') throw new TypeError('The animation is of another kind.');
      const { width, height, background, pictures, frameRate } = animation;
      this.frameRate = Number(frameRate);
      this.tracks = pictures.map((picture) => ({
        element: image(picture.address, picture.width, picture.height),
        left: picture.width / 2,
        top: picture.height / 2,
        places: picture.places,
      }));
      // A moment's rest lies between two rounds.
      this.frames = Math.max(...this.tracks.map(({ places }) => places.length), 1) + this.frameRate;
      this.drawing = draw('svg', {
        viewBox: `0 0 ${Number(width)} ${Number(height)}`,
        width: '100%',
        height: '100%',
      });
      this.drawing.append(image(background, width, height), ...this.tracks.map((t) => t.element));
      this.show(0);
      holder.replaceChildren(this.drawing);
    }

    start() {
      let first;
      const tick = (now) => {
        // Who takes the drawing out of the page has ended it.
        if (!this.drawing.isConnected) return;
        first ??= now;
        this.show(Math.floor(((now - first) / 1000) * this.frameRate) % this.frames);
        requestAnimationFrame(tick);
      };
      requestAnimationFrame(tick);
    }

    show(frame) {
      for (const { element, left, top, places } of this.tracks) {
        const [x, y] = places[Math.min(frame, places.length - 1)];
        element.setAttribute('transform', `translate(${x - left} ${y - top})`);
      }
    }
  }

  window.animationRuntime = { Stage };
})();
