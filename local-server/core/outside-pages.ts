import { type Actions, openText, Reply } from '../action.ts';
import { escapeXml } from '../pictures/svg.ts';

/** Placeholders for pages of other sites that the app links to, such as the app stores. */
export const outsidePages: Actions = {
  'outside/*': openText(({ pathParams: [name] }) => {
    const title = escapeXml(decodeURIComponent(name));
    const page = `<!doctype html><html lang="en"><meta name="viewport" content="width=device-width"><title>${title}</title><body style="font:18px/1.5 sans-serif;max-width:34em;margin:4em auto;padding:0 1em"><h1>${title}</h1><p>In a real deployment this page belongs to another site.</p></body></html>`;
    return new Reply(page, 200, { 'content-type': 'text/html; charset=utf-8' });
  }),
};
