// Builds the app's pages and the server that serves them.
import { build } from 'vite';

await Promise.all([
  build({ configFile: 'vite.config.ts', logLevel: 'warn' }),
  build({ configFile: 'server/vite.config.ts', logLevel: 'warn' }),
]);
