/*
 * Gives each card category the name that is written into catalogue files and shown as progress at
 * the start.
 */
import type { CategoryId } from '@formats/cardData';

export const CATEGORY_NAMES: Record<CategoryId, string> = {
  3: 'English cards',
  85: 'Japanese cards',
  1001: 'Simplified Chinese cards',
};
