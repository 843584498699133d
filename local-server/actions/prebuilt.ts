import { type Actions, findByPath, Reply, type SignedInRequest, text } from '../action.ts';
import { prebuiltDrillFiles } from './drills.ts';

/** What a prebuilt file holds; nothing when there is none. */
export type PrebuiltFile = (request: SignedInRequest, wild: string[]) => unknown;

/** Files that the main server builds ahead and hands out through one action, by their path. */
const files: Record<string, PrebuiltFile> = {
  ...prebuiltDrillFiles,
};

export const prebuiltActions: Actions = {
  'drills/jsonImport.jsp': text((request) => {
    const path = (request.fields.get('jsonFile') ?? '').replace(/^\/+/, '');
    const file = findByPath(files, path);
    const content = file?.found(request, file.wild);
    // A missing file is a failure of the action that reads it.
    return content === undefined ? new Reply('', 500) : JSON.stringify(content);
  }),
};
