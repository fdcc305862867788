// The app's pages and, beside them, the page from which journeys and benchmarks reach the platform's abilities.
import { defineConfig, mergeConfig } from 'vite';
import app from '../vite.config.ts';

export default mergeConfig(
  app,
  defineConfig({
    build: {
      outDir: 'build/e2e',
      rolldownOptions: {
        input: ['e2e/app/index.html', 'e2e/page/index.html', 'e2e/page/gallery.html', 'bench/empty.html'],
      },
    },
  }),
);
