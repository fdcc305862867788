// Builds the server as plain JavaScript, since older versions of Node can't run TypeScript.
import { defineConfig } from 'vite';

export default defineConfig({
  resolve: { tsconfigPaths: true },
  publicDir: false,
  build: {
    ssr: true,
    rolldownOptions: {
      input: { main: 'server/main.ts', drawing: 'server/catalog/pictures/thread.ts' },
    },
    outDir: 'build/server',
    emptyOutDir: true,
    target: 'node20',
    copyPublicDir: false,
  },
});
