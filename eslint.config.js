import js from '@eslint/js';
import hooks from 'eslint-plugin-react-hooks';
import ts from 'typescript-eslint';

/** @returns {import('eslint').Linter.RulesRecord} */
const upward = (/** @type {string[]} */ ...folders) => ({
  'no-restricted-imports': [
    'error',
    {
      patterns: folders.map((folder) => ({
        group: [`@${folder}/*`, `**/${folder}/**`],
        message: `Imports point one way: this folder knows nothing of ${folder}/.`,
      })),
    },
  ],
});

// What a phone gives an app has one home. Refs, elements and events of the screen itself are for drawing.
const ONLY_PLATFORM = [
  'window',
  'document',
  'navigator',
  'location',
  'history',
  'localStorage',
  'sessionStorage',
  'indexedDB',
  'caches',
  'fetch',
  'XMLHttpRequest',
  'WebSocket',
  'Worker',
  'alert',
  'confirm',
  'prompt',
  'open',
  'matchMedia',
  'requestIdleCallback',
];

export default ts.config(
  { ignores: ['node_modules/', 'build/', 'data/'] },
  js.configs.recommended,
  ts.configs.recommended,
  hooks.configs.flat.recommended,
  {
    rules: {
      // The type checker knows every name, in scripts too.
      'no-undef': 'off',
      '@typescript-eslint/no-unused-vars': ['error', { ignoreRestSiblings: true }],
      eqeqeq: ['error', 'always', { null: 'ignore' }],
    },
  },
  {
    // Nobody hears of an error in a promise that is dropped. This rule needs types, so it doubles the time of a full lint.
    files: ['**/*.{ts,tsx}'],
    languageOptions: {
      parserOptions: {
        project: ['tsconfig.json', 'tsconfig.worker.json'],
        tsconfigRootDir: import.meta.dirname,
      },
    },
    rules: { '@typescript-eslint/no-floating-promises': 'error' },
  },
  { files: ['platform/**'], rules: upward('app', 'server', 'phone', 'e2e') },
  { files: ['formats/**'], rules: upward('app', 'platform', 'server', 'phone', 'e2e') },
  { files: ['server/**'], rules: upward('app', 'platform', 'phone', 'e2e') },
  {
    files: ['app/**'],
    ignores: ['**/*.test.*'],
    rules: {
      ...upward('server', 'phone', 'e2e'),
      'no-restricted-globals': [
        'error',
        ...ONLY_PLATFORM.map((name) => ({ name, message: 'Ask an ability of platform/ instead.' })),
      ],
    },
  },
);
