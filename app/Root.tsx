import '@fontsource/nunito/latin-400.css';
import '@fontsource/nunito/latin-700.css';
import { createRoot } from 'react-dom/client';
import { flushSync } from 'react-dom';
import { colorScheme } from '@platform/colorScheme';
import { rootElement } from '@platform/splash';
import { Welcome } from './screens/Welcome';

/** Draws the first screen before it returns, so that nothing empty shows once the splash has gone. */
export function showApp(): void {
  const element = rootElement();
  const followScheme = () => (element.style.colorScheme = colorScheme.current);
  colorScheme.watch(followScheme);
  followScheme();
  flushSync(() => createRoot(element).render(<Welcome />));
}
