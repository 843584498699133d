import { inject, Service } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { ApiService } from '../../core/api.service';
import { lentBy } from '../../core/http/lent-addresses';
import type { Values } from '../../core/http/query';

/** Addresses of an uploaded video that expire. */
export interface EmbeddableTempUrls {
  /** The uploaded file itself. */
  expiringUrl?: string;
  mp4ExpiringUrl?: string;
  mp4HdExpiringUrl?: string;
  m3u8ExpiringUrl?: string;
  webmExpiringUrl?: string;
}

/** The fields of a drill or user-made item that identify its video. */
export interface VideoRecord {
  oldPracticeCode?: string;
  customPracticeId?: number;
  customType?: string;
  mimeType?: string;
  videoThumbnail?: string | null;
  transcodingStatus?: string;
}

/** How long the addresses are valid, in minutes. */
export const LIFETIME = 15;

/** Requests temporary addresses for an uploaded video. */
@Service()
export class VideoAddressesService {
  private readonly api = inject(ApiService);

  getEmbedableTempUrlForSketch(item: VideoRecord): Observable<EmbeddableTempUrls> {
    const path = '/drills/Sketch/GetEmbedableTempUrl.do';
    return this.api
      .getKv<EmbeddableTempUrls>(path, addressQuery(item), { quiet: true })
      .pipe(map((reply) => lentBy(this.api.apiUrl, reply)));
  }
}

export function addressQuery(item: VideoRecord): Values {
  const { oldPracticeCode, customPracticeId, customType, mimeType } = item;
  const id = oldPracticeCode
    ? { opc: oldPracticeCode, cpId: '' }
    : { cpId: customPracticeId, opc: '' };
  // Some lists leave the thumbnail out; null and "" mean that it doesn't exist yet.
  const hasThumbnail = item.videoThumbnail !== null && item.videoThumbnail !== '';
  const isVideo = hasThumbnail && customType?.includes('AWSU') && mimeType?.includes('video');
  const isOptimised = !!(oldPracticeCode || isVideo || item.transcodingStatus?.includes('202'));
  return { ...id, em: LIFETIME, optimisedVersions: isOptimised };
}
