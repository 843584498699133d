import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ENVIRONMENT } from '../../core/environment';
import { lentBy } from '../../core/http/lent-addresses';
import { queryOf } from '../../core/http/query';
import { SETTINGS } from '../../core/settings';
import type { EmbeddableTempUrls } from '../../viewer/player/video-addresses.service';
import type { ReelItem } from './reel-item';

const headers = { Accept: 'application/xml' };
/** How long the addresses of a video are valid, in minutes. */
const LIFETIME = 15;
/** How long they are used for another showing of the video, in ms. It may play for some minutes. */
const REUSED = (LIFETIME / 3) * 60_000;

/** Returns the video's addresses in the order in which they are tried. */
export function videoAddresses(video: EmbeddableTempUrls): string[] {
  const addresses = [
    video.m3u8ExpiringUrl,
    video.mp4HdExpiringUrl,
    video.mp4ExpiringUrl,
    video.webmExpiringUrl,
    video.expiringUrl,
  ];
  return [...new Set(addresses.filter((address) => !!address))] as string[];
}

/** Loads reels and their videos. Works without a sign-in. */
@Service()
export class ReelCalls {
  private readonly http = inject(HttpClient);
  private readonly settings = inject(SETTINGS);
  private readonly site =
    inject(ENVIRONMENT).appName === 'corvane'
      ? this.settings.chatProduct
      : this.settings.mainServer;
  /** Videos by the id of their reel. */
  private readonly known = new Map<number, { video: EmbeddableTempUrls; since: number }>();

  /** Resolves to the server's reply, or to undefined after an error. */
  list(): Promise<unknown> {
    return this.get(`cweb/21/corvaneReels.json?dt=${Date.now()}`);
  }

  async video({ customPracticeId }: ReelItem): Promise<EmbeddableTempUrls | undefined> {
    const known = this.known.get(customPracticeId);
    if (known && Date.now() - known.since < REUSED) return known.video;
    const wanted = { cpId: customPracticeId, opc: '', em: LIFETIME, optimisedVersions: true };
    const reply = await this.get(`drills/Sketch/GetEmbedableTempUrl.do?${queryOf(wanted)}`);
    const video = lentBy(this.site, reply as EmbeddableTempUrls);
    if (!videoAddresses(video).length) return undefined;
    this.known.set(customPracticeId, { video, since: Date.now() });
    return video;
  }

  /** Requests the video's addresses again next time. */
  forget({ customPracticeId }: ReelItem): void {
    this.known.delete(customPracticeId);
  }

  private get(path: string): Promise<unknown> {
    const request = this.http.get<unknown>(`${this.site}/${path}`, { headers });
    return firstValueFrom(request).catch(() => console.log('not AWS'));
  }
}
