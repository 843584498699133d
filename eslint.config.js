import angular from 'angular-eslint';
import importX from 'eslint-plugin-import-x';
import tseslint from 'typescript-eslint';
import addresses from './tools/addresses-rule.js';
import floors from './tools/floors-rule.js';
import ownEntry from './tools/own-entry-rule.js';

export default tseslint.config(
  {
    ignores: [
      'dist/',
      '.angular/',
      '.cache/',
      'node_modules/',
      'local-data/',
      'src/assets/',
      'android/',
      'ios/',
    ],
  },
  {
    files: ['**/*.ts'],
    extends: [...tseslint.configs.recommended],
    plugins: { 'import-x': importX },
    settings: {
      'import-x/parsers': { '@typescript-eslint/parser': ['.ts'] },
      'import-x/resolver': { node: { extensions: ['.ts', '.js', '.mjs'] } },
    },
    rules: {
      'import-x/no-cycle': ['error', { ignoreExternal: true, includeTypes: true }],
      'import-x/order': [
        'error',
        {
          groups: ['builtin', 'external', 'parent', 'sibling', 'index'],
          alphabetize: { order: 'asc', caseInsensitive: true },
        },
      ],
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
    plugins: { kestrova: { rules: { addresses, floors, 'own-entry': ownEntry } } },
    rules: {
      'kestrova/own-entry': 'error',
      'kestrova/floors': 'error',
      'kestrova/addresses': 'error',
      '@angular-eslint/prefer-on-push-component-change-detection': 'off',
    },
  },
  {
    files: ['src/**/*.html'],
    extends: [...angular.configs.templateRecommended, ...angular.configs.templateAccessibility],
    rules: {
      'no-restricted-syntax': [
        'error',
        {
          selector: 'BoundAttribute[name=/^(?:srcset|srcdoc|data|action|formaction|style)$/i]',
          message: 'The gate for addresses does not judge this.',
        },
        {
          selector: 'Element[name=/^ion-/] > BoundAttribute[name=/^(?:src|href)$/]',
          message: "Ionic's parts set addresses themselves, past the gate: use a or img.",
        },
      ],
    },
  },
);
