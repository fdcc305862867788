import '@fontsource/nunito/latin-400.css';
import '@fontsource/nunito/latin-700.css';
import { createRoot } from 'react-dom/client';
import { flushSync } from 'react-dom';
import { rootElement } from '@platform/splash';
import { Welcome } from './screens/Welcome';

/** Draws the first screen before it returns, so that nothing empty shows once the splash has gone. */
export function showApp(): void {
  const root = createRoot(rootElement());
  flushSync(() => root.render(<Welcome />));
}
