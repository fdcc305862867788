/** The functions that the phone's home screen calls to handle, draw and configure widgets. */
import type { WidgetTask } from '@platform/widgetHost';
import { configure } from './configuration';
import { buildWidgetRepresentation, widgetTaskHandler } from './widgetTaskHandler';

export const widgetTask: WidgetTask = {
  handle: widgetTaskHandler,
  draw: buildWidgetRepresentation,
  configure,
};
