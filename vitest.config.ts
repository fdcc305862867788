import { defineConfig } from 'vitest/config';

/** Limits are for what never happens, not for what is slow: the machine may be small, or busy with other things. */
const patience = {
  testTimeout: 240_000,
  hookTimeout: 120_000,
  expect: { poll: { timeout: 30_000 } },
};

export default defineConfig({
  test: {
    projects: [
      {
        resolve: { tsconfigPaths: true },
        test: {
          ...patience,
          name: 'units',
          include: ['{app,platform,server,formats,phone,scripts}/**/*.test.ts'],
        },
      },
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
