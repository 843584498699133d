/*
 * Follows one video component through its life: the encoded address, pausing through the registry,
 * pausing when hidden, and removal on destruction. Messages are faked in both directions, so no
 * real player has to answer.
 */
import { TestBed } from '@angular/core/testing';
import { expect, it, vi } from 'vitest';
import { PlayerRegistryService } from '../../core/player-registry.service';
import { SiteVideoComponent } from './site-video.component';

it('pauses a YouTube video only while it plays, and once it is hidden', () => {
  let hide = () => {};
  // Must be in place before the component is created, because its observer's callback is caught
  // here for `hide` to call later.
  vi.stubGlobal(
    'ResizeObserver',
    class {
      observe() {}
      disconnect() {}
      constructor(report: () => void) {
        hide = report;
      }
    },
  );
  const fixture = TestBed.createComponent(SiteVideoComponent);
  fixture.componentRef.setInput('video', '../a?b');
  fixture.detectChanges();
  const frame: HTMLIFrameElement = fixture.nativeElement.querySelector('iframe');
  expect(frame.src).toContain('/embed/..%2Fa%3Fb?');
  const sent = vi.fn();
  const source = frame.contentWindow as Window;
  // The component compares a message's source with this same window, so the faked messages below
  // get through.
  source.postMessage = sent;
  const players = TestBed.inject(PlayerRegistryService);
  const postMessage = (playerState: number) =>
    dispatchEvent(
      new MessageEvent('message', { source, data: JSON.stringify({ info: { playerState } }) }),
    );

  postMessage(2);
  players.pauseCurent();
  expect(sent).not.toHaveBeenCalled();
  postMessage(1);
  players.pauseCurent();
  expect(sent.mock.calls[0][0]).toContain('pauseVideo');
  // The test page has no layout, so everything counts as hidden.
  hide();
  expect(sent).toHaveBeenCalledTimes(2);
  fixture.destroy();
  expect(players.activePlayers).toEqual([]);
});
