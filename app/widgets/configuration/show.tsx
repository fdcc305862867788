import { createRoot } from 'react-dom/client';
import type { ConfigurationRequest } from '@platform/widgetHost';
// The app's own styles, since the app that usually loads them may be closed.
import '@app/theme/page';
import { WidgetConfigurationScreen } from './WidgetConfigurationScreen';

export function show(place: HTMLElement, request: ConfigurationRequest): () => void {
  const root = createRoot(place);
  root.render(<WidgetConfigurationScreen {...request} />);
  return () => root.unmount();
}
