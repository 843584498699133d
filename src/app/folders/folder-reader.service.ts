import { inject, Service } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { ApiService } from '../core/api.service';
import { readJson } from '../core/read-json';
import type { FolderContents } from './session-folder';

/** Timeout for loading a folder, in ms; large folders are slow. */
const TIMEOUT_MS = 30_000;
const LISTS = ['folders', 'media', 'sessions'] as const;

/** Loads the contents of folders from the server. */
@Service()
export class FolderReader {
  private readonly api = inject(ApiService);

  /**
   * Emits an empty text if the user may not see the folder, and undefined if the reply is not
   * readable.
   */
  read(
    folderId: number | string,
    userProfileId?: number,
  ): Observable<FolderContents | '' | undefined> {
    const options = '{sessions:true,media:true,folders:true}';
    const upId = userProfileId || undefined;
    const body = { sfId: folderId, fast: true, options, includeSubFolders: false, upId };
    return this.api
      .formPost('drills/Docs/FolderSearch.do', body, { ttl: 0, timeoutMs: TIMEOUT_MS })
      .pipe(map((reply) => reply && contentsIn(reply)));
  }
}

function contentsIn(reply: string): FolderContents | undefined {
  const contents = readJson<FolderContents>(reply);
  // The server may leave out empty lists. Any other object without these lists is not a folder.
  const isEmpty = !Array.isArray(contents) && !!contents && !Object.keys(contents).length;
  if (isEmpty || LISTS.some((name) => Array.isArray(contents?.[name]))) {
    // The server may write the ids of plans as text.
    for (const plan of contents?.sessions ?? [])
      plan.sessionEntityId = Number(plan.sessionEntityId);
    return contents;
  }
  console.error('The contents of a folder are not readable');
  return undefined;
}
