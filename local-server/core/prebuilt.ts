import { type Actions, findByPath, Reply, type SignedInRequest, text } from '../action.ts';

/** Returns the content of a prebuilt file, or undefined if it doesn't exist. */
export type PrebuiltFile = (request: SignedInRequest, pathParams: string[]) => unknown;

export type PrebuiltFiles = Record<string, PrebuiltFile>;

/** Serves the files that the main server builds in advance. The request names the path. */
export const prebuiltActions = (files: PrebuiltFiles): Actions => ({
  'drills/jsonImport.jsp': text((request) => {
    const path = (request.fields.get('jsonFile') ?? '').replace(/^\/+/, '');
    const file = findByPath(files, path);
    const content = file?.found(request, file.pathParams);
    // The main server reports a missing file as an error of the action that reads it.
    return content === undefined ? new Reply('', 500) : JSON.stringify(content);
  }),
});
