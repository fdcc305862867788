import type { ConfigurationRequest } from '@platform/widgetHost';
import { directionOf } from '@app/lib/i18n';
import { recordErrorOnce } from '@app/utils/logs';
import { ensureWidgetLanguage } from '../texts';

/** Shows the configuration screen in the place; returns a function that ends it. */
export function configure(place: HTMLElement, request: ConfigurationRequest): () => void {
  let end = () => {};
  let isOver = false;
  // Drawing a widget needs none of it.
  Promise.all([import('./show'), ensureWidgetLanguage()]).then(
    ([{ show }, language]) => {
      if (isOver) return;
      // While the app is closed, the page around it knows neither.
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
