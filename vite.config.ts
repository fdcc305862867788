// The app's pages: the app itself, and the drawn phone that shows it in a wide window.
import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';
import { serviceWorker } from './platform/offline/build.ts';

export default defineConfig({
  plugins: [react(), serviceWorker()],
  resolve: { tsconfigPaths: true },
  // The database engine finds its WebAssembly file beside its own module.
  optimizeDeps: { exclude: ['@sqlite.org/sqlite-wasm'] },
  worker: { format: 'es' },
  build: {
    outDir: 'build/app',
    emptyOutDir: true,
    target: 'es2023',
    rolldownOptions: { input: ['index.html', 'phone/index.html'] },
  },
});
