// The pages from which journeys and measurements reach the app's insides. They are built into the folder of the app
// after it, which stays as users get it.
import { defineConfig, mergeConfig } from 'vite';
import { common } from '../vite.config.ts';

export default mergeConfig(
  common,
  defineConfig({
    build: {
      emptyOutDir: false,
      copyPublicDir: false,
      rolldownOptions: {
        input: [
          'e2e/app/index.html',
          'e2e/page/index.html',
          'e2e/page/gallery.html',
          'e2e/page/widgets.html',
          'bench/empty.html',
        ],
      },
    },
  }),
);
