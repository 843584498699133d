import { dirname, join } from 'node:path';

/** From the ground up: a floor uses what stands before it, the sections use them all. */
const FLOORS = ['core', 'ui', 'live', 'account', 'frame', 'viewer', 'item', 'plan', 'create'];

/** What puts the floors and sections together may use everything, and so may the developers' pages. */
const ROOF = ['start', 'devtools'];

/**
 * The house stands on itself: an import leads down, and never into the screens of another section.
 * What stands lower opens what stands higher by route, through what a section declares, or by a
 * stream that the higher one listens to.
 */
export default {
  meta: {
    type: 'problem',
    schema: [],
    messages: {
      up: '{{here}} stands below {{there}}: open it by route, by what the section declares, or by a stream.',
      inside: 'This screen belongs to {{there}}: share it through ui/, or let {{there}} open it.',
    },
  },
  create(context) {
    const [here, ...rest] = placeIn(context.filename);
    if (!here || !rest.length || ROOF.includes(here)) return {};

    function check(node, specifier) {
      if (!specifier?.startsWith('.')) return;
      const [there, ...path] = placeIn(join(dirname(context.filename), specifier));
      if (!there || there === here) return;
      const floor = FLOORS.indexOf(there);
      const own = FLOORS.indexOf(here);
      if (own >= 0 && (floor < 0 || floor > own) && path.length) {
        context.report({ node, messageId: 'up', data: { here, there } });
      } else if (floor < 0 && path.length > 1 && /\.(component|page)$/.test(specifier)) {
        context.report({ node, messageId: 'inside', data: { there } });
      }
    }

    return {
      ImportDeclaration: (node) => check(node, node.source.value),
      ExportNamedDeclaration: (node) => check(node, node.source?.value),
      ExportAllDeclaration: (node) => check(node, node.source.value),
      ImportExpression: (node) => check(node, node.source.value),
    };
  },
};

/** The steps below `src/app`, none for what stands elsewhere. */
function placeIn(file) {
  const [, path] = file.replaceAll('\\', '/').split('/src/app/');
  return path?.split('/') ?? [];
}
