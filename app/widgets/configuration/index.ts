import type { ConfigurationRequest } from '@platform/widgetHost';
import { directionOf } from '@app/lib/i18n';
import { recordErrorOnce } from '@app/utils/logs';
import { ensureWidgetLanguage } from '../texts';

/** Shows the configuration screen inside `place`; returns a function that removes it. */
export function configure(place: HTMLElement, request: ConfigurationRequest): () => void {
  let end = () => {};
  let isOver = false;
  // Loaded only here, since drawing a widget needs none of it.
  Promise.all([import('./show'), ensureWidgetLanguage()]).then(
    ([{ show }, language]) => {
      if (isOver) return;
      // While the app is closed, the page around it has neither language nor direction.
      place.lang = language;
      place.dir = directionOf(language);
      end = show(place, request);
    },
    (error) => {
      recordErrorOnce(error);
      request.setResult('cancel');
    },
  );
  return () => {
    isOver = true;
    end();
  };
}
