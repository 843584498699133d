import angular from 'angular-eslint';
import importX from 'eslint-plugin-import-x';
import tseslint from 'typescript-eslint';
import ownEntry from './tools/own-entry-rule.js';

const sections = [
  'drills',
  'planner',
  'chalkboard',
  'sketches',
  'plans',
  'printing',
  'home',
  'folders',
  'search',
  'favourites',
  'community',
  'answers',
  'bot',
  'profile',
  'engagement',
  'devtools',
];
const app = (names) => names.map((name) => `./src/app/${name}`);

export default tseslint.config(
  { ignores: ['dist/', '.angular/', '.cache/', 'node_modules/', 'local-data/', 'src/assets/'] },
  {
    files: ['**/*.ts'],
    extends: [...tseslint.configs.recommended],
    plugins: { 'import-x': importX },
    settings: {
      'import-x/parsers': { '@typescript-eslint/parser': ['.ts'] },
      'import-x/resolver': { node: { extensions: ['.ts', '.js', '.mjs'] } },
    },
    rules: {
      'import-x/no-cycle': ['error', { ignoreExternal: true }],
      '@typescript-eslint/consistent-type-imports': ['error', { fixStyle: 'inline-type-imports' }],
      '@typescript-eslint/no-unused-vars': [
        'error',
        { argsIgnorePattern: '^_', varsIgnorePattern: '^_' },
      ],
      '@typescript-eslint/no-empty-function': 'off',
      eqeqeq: ['error', 'always', { null: 'ignore' }],
      'no-restricted-syntax': [
        'error',
        { selector: 'CallExpression[callee.name="eval"]', message: 'Outside text is never run.' },
        {
          selector: 'NewExpression[callee.name="Function"]',
          message: 'Outside text is never run.',
        },
      ],
    },
  },
  {
    files: ['src/**/*.ts'],
    extends: [...angular.configs.tsRecommended],
    processor: angular.processInlineTemplates,
    plugins: { kestrova: { rules: { 'own-entry': ownEntry } } },
    rules: {
      'kestrova/own-entry': 'error',
      // The way down: what lies lower opens what lies higher by route, lazy import() or a stream.
      'import-x/no-restricted-paths': [
        'error',
        {
          zones: [
            {
              target: './src/app/core',
              from: app(['live', 'account', 'frame', 'viewer', ...sections]),
              message: 'core imports no section.',
            },
            {
              target: './src/app/frame',
              from: app(sections),
              message: 'frame imports no section.',
            },
          ],
        },
      ],
      '@angular-eslint/prefer-on-push-component-change-detection': 'off',
    },
  },
  {
    files: ['src/**/*.html'],
    extends: [...angular.configs.templateRecommended, ...angular.configs.templateAccessibility],
  },
);
