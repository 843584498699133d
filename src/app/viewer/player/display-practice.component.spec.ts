/*
 * Drives DisplayPracticeComponent through its rendered page: a test sets the sketch, taps the
 * cover and looks at which element or address appears. Servers and players are replaced by stubs,
 * so the tests decide when addresses arrive and what time it is. Stubs and overrides have to be
 * registered before create() is called, because TestBed can't be reconfigured once a component
 * exists.
 */
import { Component, CUSTOM_ELEMENTS_SCHEMA, input } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { of, Subject } from 'rxjs';
import { beforeEach, expect, it, vi } from 'vitest';
import { ApiService } from '../../core/api.service';
import { ThumbnailService } from '../../core/thumbnail.service';
import { OverlayService } from '../../ui/modal/overlay.service';
import { DisplayPracticeComponent } from './display-practice.component';
import { SiteVideoComponent } from './site-video.component';
import { type EmbeddableTempUrls, VideoAddressesService } from './video-addresses.service';
import { VideoPlayerComponent } from './video-player.component';
import type { VideoSource } from './video-sources';

@Component({ selector: 'app-video-player', template: '{{ sources()[0]?.src }}' })
class PlayerStub {
  readonly sources = input<readonly VideoSource[]>([]);
}

// An empty thumbnail service is enough, as the component asks it for a picture only when it has a
// drill, and these tests pass sketches.
beforeEach(() => {
  TestBed.configureTestingModule({
    providers: [
      { provide: OverlayService, useValue: {} },
      { provide: ThumbnailService, useValue: {} },
    ],
  });
});

function create() {
  const fixture = TestBed.createComponent(DisplayPracticeComponent);
  const page: HTMLElement = fixture.nativeElement;
  const show = (sketch: object) => {
    fixture.componentRef.setInput('customPractice', sketch);
    // This also runs the component's effects, so the addresses of an upload are requested here and
    // not at the tap.
    fixture.detectChanges();
  };
  return { fixture, page, show };
}

/**
 * This type and MIME type together make the item an upload, the kind for which temporary addresses
 * are requested.
 */
const video = (customPracticeId: number) => ({
  customPracticeId,
  customType: 'AWSU',
  mimeType: 'video/mp4',
});
const press = (page: HTMLElement) => page.querySelector<HTMLElement>('.fakeVideo')!.click();

/** Shows the address of the video in place of the player. */
function stubPlayer(lender: object): void {
  // Adds to the providers set before each test. The schema lets the template bind properties that
  // the stub doesn't declare.
  TestBed.configureTestingModule({
    providers: [{ provide: VideoAddressesService, useValue: lender }],
  }).overrideComponent(DisplayPracticeComponent, {
    remove: { imports: [VideoPlayerComponent] },
    add: { imports: [PlayerStub], schemas: [CUSTOM_ELEMENTS_SCHEMA] },
  });
}

it("never plays the former item's video after another item has taken its place", () => {
  // Subjects keep both requests open, so that the test can answer them in the wrong order.
  const asked = new Map<number, Subject<EmbeddableTempUrls>>();
  const getEmbedableTempUrlForSketch = ({ customPracticeId = 0 }) => {
    asked.set(customPracticeId, new Subject());
    return asked.get(customPracticeId)!;
  };
  stubPlayer({ getEmbedableTempUrlForSketch });
  const { fixture, page, show } = create();
  show(video(1));
  press(page);
  // The new id resets the tapped state, which brings the cover back for the second press.
  show(video(2));
  press(page);
  asked.get(2)!.next({ mp4ExpiringUrl: '/second.mp4' });
  // The first request was unsubscribed when the id changed. Otherwise this late answer would
  // replace the second item's addresses.
  asked.get(1)!.next({ mp4ExpiringUrl: '/first.mp4' });
  fixture.detectChanges();
  expect(page.textContent).toContain('/second.mp4');
});

it('plays the plain video if its temporary addresses have expired when it is started', () => {
  const getEmbedableTempUrlForSketch = vi.fn(() => of({ mp4ExpiringUrl: '/lent.mp4' }));
  stubPlayer({ getEmbedableTempUrlForSketch });
  const now = vi.spyOn(Date, 'now').mockReturnValue(0);
  // The two times lie on either side of the expiry, which is counted from the moment the item is
  // shown, at 0.
  for (const [minutes, played] of [
    [14, '/lent.mp4'],
    [16, 'plain.mp4'],
  ] as const) {
    const { fixture, page, show } = create();
    // The former round left the clock at its own tap time.
    now.mockReturnValue(0);
    show({ ...video(3), externalFilePath: 'plain.mp4' });
    now.mockReturnValue(minutes * 60_000);
    press(page);
    fixture.detectChanges();
    expect(page.textContent).toContain(played);
  }
  now.mockRestore();
  // One request per round: after the expiry, the tap drops the lent addresses and falls back to
  // the plain file without asking again.
  expect(getEmbedableTempUrlForSketch).toHaveBeenCalledTimes(2);
});

it('tries an animation again when the device is back online', async () => {
  const absoluteGetText = vi.fn(() => of(''));
  TestBed.configureTestingModule({
    providers: [{ provide: ApiService, useValue: { absoluteGetText } }],
  });
  const { fixture, page, show } = create();
  show({ customPracticeId: 3, customType: 'ANIM', svgSource: '/run.svg' });
  // The still appears only once the component has begun to wait for a retry, so the event below
  // can't come too early.
  await vi.waitFor(() => {
    fixture.detectChanges();
    expect(page.querySelector('app-sketch-thumb')).not.toBeNull();
  });
  dispatchEvent(new Event('online'));
  // The retry follows a pause of half a second, hence the polling. Each attempt renders again to
  // bring the animation back.
  await vi.waitFor(() => {
    fixture.detectChanges();
    expect(absoluteGetText).toHaveBeenCalledTimes(2);
  });
});

it('plays a found video of the video site on when it is stored for its menu', () => {
  TestBed.overrideComponent(DisplayPracticeComponent, {
    remove: { imports: [SiteVideoComponent] },
    add: { schemas: [CUSTOM_ELEMENTS_SCHEMA] },
  });
  const { fixture, page, show } = create();
  show({ customType: 'youtubePreview', externalId: '{"youtube":"abc"}' });
  page.querySelector<HTMLElement>('.fakeVideo')!.click();
  fixture.detectChanges();
  const player = page.querySelector('app-site-video');
  expect(player).not.toBeNull();
  // The item now has a customPracticeId, but the video's id "abc" takes precedence as its
  // identity, so the tapped state survives.
  show({ customPracticeId: 7, customType: 'CHLK', externalId: "{'youtube':'abc'}" });
  // Compares the element itself, since a newly created player would start the video over.
  expect(page.querySelector('app-site-video')).toBe(player);
});
