import { dirname, join } from 'node:path';

/**
 * From bottom to top: each folder may only import from those before it. Sections may import from
 * all of them.
 */
const FLOORS = ['core', 'ui', 'live', 'account', 'frame', 'viewer', 'item', 'plan', 'create'];

/** These connect all folders and sections, so they may import everything. */
const ROOF = ['start', 'devtools'];

/**
 * Lint rule: code may only import from lower folders, and never from the pages of another section.
 * To open something in a higher folder, use a route, a declaration in its section, or a stream to
 * which it subscribes.
 */
export default {
  meta: {
    type: 'problem',
    schema: [],
    messages: {
      up: '{{here}} may not import from {{there}}: use a route, a declaration in the section, or a stream.',
      inside: 'This page belongs to {{there}}: move it to ui/, or let {{there}} open it.',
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

/** Returns the path below `src/app` as a list; empty for other files. */
function placeIn(file) {
  const [, path] = file.replaceAll('\\', '/').split('/src/app/');
  return path?.split('/') ?? [];
}
