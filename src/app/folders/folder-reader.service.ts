import { inject, Service } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { ApiService } from '../core/api.service';
import type { FolderContents } from './session-folder';

/** Asks the server what is in a folder. */
@Service()
export class FolderReader {
  private readonly api = inject(ApiService);

  /** An empty text is the server's refusal; nothing comes of a reply that makes no sense. */
  read(
    folderId: number | string,
    userProfileId?: number,
  ): Observable<FolderContents | '' | undefined> {
    const options = '{sessions:true,media:true,folders:true}';
    const upId = userProfileId || undefined;
    const body = { sfId: folderId, fast: true, options, includeSubFolders: false, upId };
    return this.api
      .formPost('drills/Docs/FolderSearch.do', body, { ttl: 0 })
      .pipe(map((reply) => reply && contentsIn(reply)));
  }
}

function contentsIn(reply: string): FolderContents | undefined {
  try {
    return JSON.parse(reply) || undefined;
  } catch (error) {
    console.error('The contents of a folder are not readable', error);
    return undefined;
  }
}
