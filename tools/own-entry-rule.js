import { createRequire } from 'node:module';

const { exports: entries } = createRequire(import.meta.url)('@ionic/angular/package.json');
const FROM_CORE =
  /^(create(Animation|Gesture)|(ios|md)TransitionAnimation|getPlatforms|isPlatform)$/;
const SPECIAL = { provideIonicAngular: 'provide', IonRouterLinkWithHref: 'ion-router-link' };

/** Returns the module that exports only this name: "@ionic/angular/ion-button" for IonButton. */
function entryOf(name) {
  if (FROM_CORE.test(name)) return '@ionic/core/components';
  const file = SPECIAL[name] ?? name.replace(/(?!^)(?=[A-Z])/g, '-').toLowerCase();
  return `./${file}` in entries ? `@ionic/angular/${file}` : undefined;
}

/**
 * Lint rule: import Ionic's components one by one. Importing from its index would load every
 * component that any section uses with the first page. Types are allowed, because they are removed
 * from the build.
 */
export default {
  meta: { type: 'problem', fixable: 'code', schema: [] },
  create: (context) => ({
    ImportDeclaration(node) {
      if (node.source.value !== '@ionic/angular' || node.importKind === 'type') return;
      const names = node.specifiers.filter(({ importKind }) => importKind !== 'type');
      if (!names.length) return;
      context.report({
        node,
        message: "Import from Ionic's own entries, such as '@ionic/angular/ion-button'.",
        fix(fixer) {
          const lines = {};
          for (const { importKind, imported, local } of node.specifiers) {
            const name = imported?.name ?? local.name;
            const entry = importKind === 'type' ? undefined : entryOf(name);
            (lines[entry ?? 'types'] ??= []).push(name);
          }
          const text = Object.entries(lines).map(([entry, list]) =>
            entry === 'types'
              ? `import type { ${list.join(', ')} } from '@ionic/angular';`
              : `import { ${list.join(', ')} } from '${entry}';`,
          );
          return fixer.replaceText(node, text.join('\n'));
        },
      });
    },
  }),
};
