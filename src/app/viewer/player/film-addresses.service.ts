import { inject, Service } from '@angular/core';
import type { Observable } from 'rxjs';
import { ApiService } from '../../core/api.service';
import type { Values } from '../../core/http/query';

/** Addresses of an uploaded film that stop working after a while. */
export interface EmbeddableTempUrls {
  /** The file itself. */
  expiringUrl?: string;
  mp4ExpiringUrl?: string;
  mp4HdExpiringUrl?: string;
  m3u8ExpiringUrl?: string;
  webmExpiringUrl?: string;
}

/** A drill or a user-made item, as far as it names its film. */
export interface FilmedRecord {
  oldPracticeCode?: string;
  customPracticeId?: number;
  customType?: string;
  mimeType?: string;
  videoThumbnail?: string | null;
  transcodingStatus?: string;
}

/** In minutes. */
const LIFETIME = 15;

/** Asks the server for the addresses at which an uploaded film may be watched now. */
@Service()
export class FilmAddressesService {
  private readonly api = inject(ApiService);

  getEmbedableTempUrlForSketch(item: FilmedRecord): Observable<EmbeddableTempUrls> {
    const path = '/drills/Sketch/GetEmbedableTempUrl.do';
    return this.api.getKv<EmbeddableTempUrls>(path, addressQuery(item));
  }
}

export function addressQuery(item: FilmedRecord): Values {
  const { oldPracticeCode, customPracticeId, customType, mimeType } = item;
  const id = oldPracticeCode
    ? { opc: oldPracticeCode, cpId: '' }
    : { cpId: customPracticeId, opc: '' };
  // Some lists leave the thumbnail out; null and "" say that there is none yet.
  const hasThumbnail = item.videoThumbnail !== null && item.videoThumbnail !== '';
  const isFilm = hasThumbnail && customType?.includes('AWSU') && mimeType?.includes('video');
  const isOptimised = !!(oldPracticeCode || isFilm || item.transcodingStatus?.includes('202'));
  return { ...id, em: LIFETIME, optimisedVersions: isOptimised };
}
