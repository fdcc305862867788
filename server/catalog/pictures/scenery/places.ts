/*
 * Maps each scene's name to its painter. Random choices use the order of these keys, so adding or
 * moving one can change existing drawings.
 */
import type { Place } from './composing';
import { deep, shore } from './waters';
import { canyon, forest, heights, meadow, mountains, ruins, snowfield } from './wilds';
import { burst, cave, city, space, storm, volcano } from './wonders';

export const PLACES = {
  meadow,
  forest,
  mountains,
  shore,
  deep,
  canyon,
  volcano,
  city,
  cave,
  space,
  ruins,
  heights,
  burst,
  snowfield,
  storm,
} satisfies Record<string, Place>;

export type PlaceName = keyof typeof PLACES;
