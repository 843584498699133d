import { type Actions, findByPath, Reply, type SignedInRequest, text } from '../action.ts';

/** What a prebuilt file holds; nothing when there is none. */
export type PrebuiltFile = (request: SignedInRequest, wild: string[]) => unknown;

export type PrebuiltFiles = Record<string, PrebuiltFile>;

/** Hands out the files that the main server builds ahead, by the path that the request names. */
export const prebuiltActions = (files: PrebuiltFiles): Actions => ({
  'drills/jsonImport.jsp': text((request) => {
    const path = (request.fields.get('jsonFile') ?? '').replace(/^\/+/, '');
    const file = findByPath(files, path);
    const content = file?.found(request, file.wild);
    // A missing file is a failure of the action that reads it.
    return content === undefined ? new Reply('', 500) : JSON.stringify(content);
  }),
});
