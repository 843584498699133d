/** How long the controls stay visible after a tap, in ms. */
const SHOWN = 5000;

interface PhoneVideo extends HTMLVideoElement {
  /** Exists on phones that allow fullscreen only for video elements. */
  webkitEnterFullscreen?(): void;
}

/**
 * Connects a video element with its control bar. Changes go straight to the DOM, because the time
 * changes several times a second and Angular needn't render for that.
 */
export function setupHtml5Video(
  figure: HTMLElement,
  video: PhoneVideo,
  play: () => void,
  signal: AbortSignal,
): void {
  const part = <T extends HTMLElement>(id: string) => figure.querySelector<T>(`#${id}`);
  const progress = part<HTMLInputElement>('progress');
  const time = part('time');
  const buttons = { play: part('playpause'), mute: part('mute'), full: part('fs') };
  const on = (target: EventTarget | null, events: string, listener: (event: Event) => void) => {
    for (const event of events.split(' ')) target?.addEventListener(event, listener, { signal });
  };
  const setState = (button: HTMLElement | null, state: string) => {
    if (!button) return;
    button.dataset['state'] = state;
    // These states mean that the video is playing, muted or fullscreen.
    button.ariaPressed = String(['pause', 'unmute', 'cancel-fullscreen'].includes(state));
  };
  const isStopped = () => video.paused || video.ended;
  const toggle = () => (isStopped() ? play() : video.pause());

  let hiding: ReturnType<typeof setTimeout> | undefined;
  const show = () => {
    figure.classList.add('hasFocus');
    clearTimeout(hiding);
    hiding = setTimeout(() => figure.classList.remove('hasFocus'), SHOWN);
  };
  signal.addEventListener('abort', () => clearTimeout(hiding));

  const showTime = () => {
    const { currentTime, duration } = video;
    const length = Number.isFinite(duration) ? duration : 0;
    if (progress) {
      progress.max = String(length);
      progress.value = String(currentTime);
      progress.ariaValueText = `${spoken(currentTime)} of ${spoken(length)}`;
      progress.style.setProperty('--played', `${(100 * currentTime) / (length || 1)}%`);
    }
    if (time) time.textContent = `${clock(currentTime)} / ${clock(length)}`;
  };

  on(video, 'loadedmetadata durationchange timeupdate seeked emptied', showTime);
  on(video, 'play pause ended emptied', () => {
    setState(buttons.play, isStopped() ? 'play' : 'pause');
    figure.classList.toggle('stopped', isStopped());
  });
  on(video, 'volumechange', () => setState(buttons.mute, video.muted ? 'unmute' : 'mute'));
  on(video, 'waiting loadstart', () => figure.classList.add('waiting'));
  on(video, 'playing canplay error', () => figure.classList.remove('waiting'));
  on(progress, 'input', () => (video.currentTime = Number(progress?.value)));
  // In the phone app, a drag from the edge of the screen would leave the page.
  on(progress, 'touchstart', (event) => event.stopPropagation());
  on(buttons.play, 'click', toggle);
  on(buttons.mute, 'click', () => (video.muted = !video.muted));
  on(buttons.full, 'click', () => void fillScreen(figure, video));
  on(document, 'fullscreenchange', () => {
    const isFull = document.fullscreenElement === figure;
    figure.dataset['fullscreen'] = String(isFull);
    setState(buttons.full, isFull ? 'cancel-fullscreen' : 'go-fullscreen');
  });
  on(figure, 'click input', show);
  // A mouse shows the controls by hovering, so a click can play or pause; on a touch screen a tap
  // only shows them.
  on(video, 'click', () => matchMedia('(hover: hover)').matches && toggle());

  setState(buttons.mute, video.muted ? 'unmute' : 'mute');
  if (buttons.full) {
    buttons.full.hidden = !document.fullscreenEnabled && !video.webkitEnterFullscreen;
  }
  show();
}

/** Returns for example "1 minute 5 seconds", for screen readers. */
function spoken(seconds: number): string {
  const whole = Math.floor(seconds);
  const count = (amount: number, unit: string) => `${amount} ${unit}${amount === 1 ? '' : 's'}`;
  const rest = count(whole % 60, 'second');
  return whole < 60 ? rest : `${count(Math.floor(whole / 60), 'minute')} ${rest}`;
}

function clock(seconds: number): string {
  const whole = Math.floor(seconds);
  return `${Math.floor(whole / 60)}:${String(whole % 60).padStart(2, '0')}`;
}

/**
 * Toggles fullscreen for the video with its controls, or for the video alone if the browser allows
 * no more.
 */
async function fillScreen(figure: HTMLElement, video: PhoneVideo): Promise<void> {
  try {
    if (document.fullscreenElement) await document.exitFullscreen();
    else if (document.fullscreenEnabled) await figure.requestFullscreen();
    else video.webkitEnterFullscreen?.();
  } catch {
    // The browser refused: the video keeps its size.
  }
}
