/** How the app names the three regions of cards. */
import type { Region } from './regions';

export const REGION_CODE: Readonly<Record<Region, string>> = { en: 'EN', jp: 'JP', zh: 'CN' };

const LABELS: Readonly<Record<Region, string>> = {
  en: 'common:components.regionSelector.international',
  jp: 'common:components.regionSelector.japanese',
  zh: 'common:components.regionSelector.chineseSimplified',
};

const SWITCHED: Readonly<Record<Region, string>> = {
  en: 'common:components.regionSelector.switchedToInternational',
  jp: 'common:components.regionSelector.switchedToJapanese',
  zh: 'common:components.regionSelector.switchedToChinese',
};

export const regionLabelKey = (region: Region): string => LABELS[region];
export const regionSwitchedKey = (region: Region): string => SWITCHED[region];
