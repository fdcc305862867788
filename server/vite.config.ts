// The server as plain JavaScript, since the Node that runs it may not read TypeScript.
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
