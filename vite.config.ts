// The app's pages: the app itself, and the drawn phone that shows it in a wide window.
import { readdirSync, readFileSync } from 'node:fs';
import react from '@vitejs/plugin-react';
import { defineConfig, mergeConfig } from 'vite';
import { serviceWorker } from './platform/offline/build.ts';
import { sharedEngine } from './platform/sqlite/build.ts';
import { openCvProgram } from './platform/vision/build.ts';
import { parseSettings } from './server/settings.js';

const settings = parseSettings(process.env);

/** Settings that become part of the app: where its services and its makers are. */
const BUILT_IN = [
  'VARNELLE_WEB_URL',
  'VARNELLE_SUPPORT_EMAIL',
  'VARNELLE_BACKEND_URL',
  'VARNELLE_BACKEND_KEY',
  'VARNELLE_CARDS_URL',
  'VARNELLE_CARDS_KEY',
  'VARNELLE_CARDS_DELTA_URL',
] as const;

/** What the page itself says when no script arrives, by language. */
const lateWords = Object.fromEntries(
  readdirSync('app/locales').map((language) => {
    const { start } = JSON.parse(readFileSync(`app/locales/${language}/screens.json`, 'utf8'));
    return [language, [start.notLoaded, start.tryAgain]];
  }),
);

/**
 * The oldest browsers that the app has to work in, as the README says. None older has light-dark() in Chrome, which can't
 * be rewritten where a part of a page has its own scheme.
 */
const BROWSERS = ['chrome123', 'ios18', 'firefox153'];

/** What every page of ours is built with. */
export const common = defineConfig({
  plugins: [react(), sharedEngine()],
  define: {
    ...Object.fromEntries(
      BUILT_IN.map((name) => [`import.meta.env.${name}`, JSON.stringify(settings[name])]),
    ),
    'import.meta.env.VARNELLE_LATE_WORDS': JSON.stringify(lateWords),
    // Named, so that what hangs on it isn't even built.
    'import.meta.env.VARNELLE_SALES': settings.VARNELLE_SALES ? '"on"' : 'undefined',
  },
  resolve: { tsconfigPaths: true },
  // The database engine finds its WebAssembly file beside its own module.
  optimizeDeps: { exclude: ['@sqlite.org/sqlite-wasm'] },
  worker: { format: 'es', plugins: () => [sharedEngine(), openCvProgram()] },
  build: {
    outDir: 'build/app',
    target: BROWSERS,
    cssTarget: BROWSERS,
    // How long the builder's own parts took is no news to whoever starts the app.
    rolldownOptions: { checks: { bundlerTimings: false } },
  },
});

export default mergeConfig(
  common,
  defineConfig({
    plugins: [serviceWorker()],
    build: {
      emptyOutDir: true,
      rolldownOptions: {
        input: ['index.html', 'widgets.html', 'phone/index.html', 'delete-account/index.html'],
      },
    },
  }),
);
