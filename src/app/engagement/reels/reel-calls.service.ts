import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ENVIRONMENT } from '../../core/environment';
import { queryOf } from '../../core/http/query';
import { SETTINGS } from '../../core/settings';
import type { EmbeddableTempUrls } from '../../viewer/player/film-addresses.service';
import type { ReelItem } from './reel-item';

const headers = { Accept: 'application/xml' };
/** How long a film may be watched at its addresses; minutes. */
const LIFETIME = 15;

/** Where a film can be had, in the order in which it is tried. */
export function filmAddresses(film: EmbeddableTempUrls): string[] {
  const addresses = [
    film.m3u8ExpiringUrl,
    film.mp4HdExpiringUrl,
    film.mp4ExpiringUrl,
    film.webmExpiringUrl,
    film.expiringUrl,
  ];
  return [...new Set(addresses.filter((address) => !!address))] as string[];
}

/** Asks for reels and their films. Nobody has to be signed in for that. */
@Service()
export class ReelCalls {
  private readonly http = inject(HttpClient);
  private readonly settings = inject(SETTINGS);
  private readonly site =
    inject(ENVIRONMENT).appName === 'corvane'
      ? this.settings.chatProduct
      : this.settings.mainServer;

  /** Whatever the server answers; nothing when it does not. */
  list(): Promise<unknown> {
    return this.get(`cweb/21/corvaneReels.json?dt=${Date.now()}`);
  }

  async film({ customPracticeId }: ReelItem): Promise<EmbeddableTempUrls | undefined> {
    const wanted = { cpId: customPracticeId, opc: '', em: LIFETIME, optimisedVersions: true };
    const reply = await this.get(`drills/Sketch/GetEmbedableTempUrl.do?${queryOf(wanted)}`);
    const film = reply as EmbeddableTempUrls | null | undefined;
    return film && filmAddresses(film).length ? film : undefined;
  }

  private get(path: string): Promise<unknown> {
    const request = this.http.get<unknown>(`${this.site}/${path}`, { headers });
    return firstValueFrom(request).catch(() => console.log('not AWS'));
  }
}
