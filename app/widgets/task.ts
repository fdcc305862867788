/** What the phone's home screen asks of the app. */
import type { WidgetTask } from '@platform/widgetHost';
import { configure } from './configuration';
import { buildWidgetRepresentation, widgetTaskHandler } from './widgetTaskHandler';

export const widgetTask: WidgetTask = {
  handle: widgetTaskHandler,
  draw: buildWidgetRepresentation,
  configure,
};
