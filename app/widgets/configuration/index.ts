import type { ConfigurationRequest } from '@platform/widgetHost';
import { recordErrorOnce } from '@app/utils/logs';
import { ensureWidgetLanguage } from '../texts';

/** Shows the configuration screen in the place; returns a function that ends it. */
export function configure(place: HTMLElement, request: ConfigurationRequest): () => void {
  let end = () => {};
  let isOver = false;
  // Drawing a widget needs none of it.
  Promise.all([import('./show'), ensureWidgetLanguage()]).then(
    ([{ show }]) => {
      if (!isOver) end = show(place, request);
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
