import { defineConfig } from 'vitest/config';
import { findPostgres } from './scripts/postgres.mjs';
import { SETTINGS } from './server/settings.js';

/**
 * Limits are for what never happens, not for what is slow: the machine may be small, or busy with other things. A wait
 * ends before its test does, and so tells what didn't come. A test that takes 20 seconds on an idle machine has a longer
 * limit of its own. Hooks start databases and servers, all files at the same time.
 */
const patience = {
  testTimeout: 90_000,
  hookTimeout: 120_000,
  expect: { poll: { timeout: 60_000 } },
};

/** The backend's tests once more, on a PostgreSQL server: there many requests are at work at the same time. */
const onPostgres = {
  resolve: { tsconfigPaths: true },
  test: {
    ...patience,
    name: 'postgres',
    include: ['server/backend/**/*.test.ts', 'app/services/userData/*.test.ts'],
    exclude: ['server/backend/{database/embedded,migrations,secrets}.test.ts'],
    globalSetup: 'server/backend/testing.setup.ts',
  },
};

export default defineConfig({
  test: {
    projects: [
      {
        resolve: { tsconfigPaths: true },
        test: {
          ...patience,
          name: 'units',
          env: { VARNELLE_SUPPORT_EMAIL: SETTINGS.VARNELLE_SUPPORT_EMAIL.default },
          include: ['{app,platform,server,formats,phone,scripts}/**/*.test.ts'],
        },
      },
      ...(findPostgres() ? [onPostgres] : []),
      {
        resolve: { tsconfigPaths: true },
        test: {
          ...patience,
          name: 'journeys',
          include: ['e2e/**/*.test.ts'],
          globalSetup: 'e2e/support/setup.ts',
          // A browser keeps more than one core busy, and the server needs its own.
          maxWorkers: '60%',
          sequence: { groupOrder: 1 },
        },
      },
    ],
  },
});
