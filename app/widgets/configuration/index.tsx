import { createRoot } from 'react-dom/client';
import type { ConfigurationRequest } from '@platform/widgetHost';
// The fonts and distances of the app, which may be closed.
import '@app/theme/page';
import { ensureWidgetLanguage } from '../texts';
import { WidgetConfigurationScreen } from './WidgetConfigurationScreen';

/** Shows the configuration screen in the place; returns a function that ends it. */
export function configure(place: HTMLElement, request: ConfigurationRequest): () => void {
  const root = createRoot(place);
  let isOver = false;
  void ensureWidgetLanguage().then(() => {
    if (!isOver) root.render(<WidgetConfigurationScreen {...request} />);
  });
  return () => {
    isOver = true;
    root.unmount();
  };
}
