/** How the app names the three regions of cards. */
import type { Region } from './regions';

/**
 * The code for `zh` is 'CN', so it cannot be had by putting the region in capitals.
 */
export const REGION_CODE: Readonly<Record<Region, string>> = { en: 'EN', jp: 'JP', zh: 'CN' };

/**
 * Keys of texts, not the texts themselves.
 */
const LABELS: Readonly<Record<Region, string>> = {
  en: 'components.regionSelector.international',
  jp: 'components.regionSelector.japanese',
  zh: 'components.regionSelector.chineseSimplified',
};

/**
 * A table of its own, since the endings differ: `chineseSimplified` above, but `switchedToChinese`
 * here.
 */
const SWITCHED: Readonly<Record<Region, string>> = {
  en: 'components.regionSelector.switchedToInternational',
  jp: 'components.regionSelector.switchedToJapanese',
  zh: 'components.regionSelector.switchedToChinese',
};

export const regionLabelKey = (region: Region): string => LABELS[region];
export const regionSwitchedKey = (region: Region): string => SWITCHED[region];
