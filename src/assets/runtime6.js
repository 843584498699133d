/*
 * Plays the library's older animations, which were converted from another format to "pictures-1":
 * pictures on a background, each with a position for every frame. It throws on other formats, so
 * that the app shows the drill's still picture instead of an empty box.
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
      this.seconds = 0;
      this.tracks = pictures.map((picture) => ({
        element: image(picture.address, picture.width, picture.height),
        left: picture.width / 2,
        top: picture.height / 2,
        places: picture.places,
      }));
      // Pause for a second before the animation repeats.
      this.frames = Math.max(...this.tracks.map(({ places }) => places.length), 1) + this.frameRate;
      this.drawing = draw('svg', {
        viewBox: `0 0 ${Number(width)} ${Number(height)}`,
        width: '100%',
        height: '100%',
        role: 'button',
        tabindex: 0,
        'aria-label': 'Play or pause the animation',
      });
      this.mark = draw('path', {
        d: 'M-24 0a24 24 0 1 0 48 0a24 24 0 1 0 -48 0ZM-7 -12L13 0L-7 12Z',
        fill: '#1c1d26',
        'fill-opacity': 0.75,
        'fill-rule': 'evenodd',
        transform: `translate(${width / 2} ${height / 2}) scale(${width / 300})`,
      });
      const parts = [image(background, width, height), ...this.tracks.map((t) => t.element)];
      this.drawing.append(...parts, this.mark);
      this.drawing.addEventListener('click', () => this.toggle());
      this.drawing.addEventListener('mousedown', (event) => event.preventDefault());
      this.drawing.addEventListener('keydown', (event) => {
        if (event.key !== 'Enter' && event.key !== ' ') return;
        event.preventDefault();
        this.toggle();
      });
      this.show(0);
      holder.replaceChildren(this.drawing);
    }

    /** Starts at once, unless the user has asked the device for less motion. */
    start() {
      if (!matchMedia('(prefers-reduced-motion: reduce)').matches) this.toggle();
    }

    toggle() {
      this.isRunning = !this.isRunning;
      this.mark.setAttribute('display', this.isRunning ? 'none' : 'inline');
      cancelAnimationFrame(this.next);
      let last;
      const tick = (now) => {
        // Stops when the drawing is removed from the page.
        if (!this.isRunning || !this.drawing.isConnected) return;
        this.seconds += (now - (last ?? now)) / 1000;
        last = now;
        this.show(Math.floor(this.seconds * this.frameRate) % this.frames);
        this.next = requestAnimationFrame(tick);
      };
      this.next = requestAnimationFrame(tick);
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
