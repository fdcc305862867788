/** How the app names the three regions of cards. */
import { deviceLocales } from '@platform/locale';
import type { Translate } from '@app/lib/i18n';
import { REGIONS, type Region } from './regions';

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

/** People know the English cards by their own country's flag. */
export const IS_US_DEVICE = deviceLocales().some(({ region }) => region === 'US');

export function regionFlag(region: Region, isUsDevice = IS_US_DEVICE): string {
  if (region === 'jp') return '🇯🇵';
  if (region === 'zh') return '🇨🇳';
  return isUsDevice ? '🇺🇸' : '🇬🇧';
}

export interface RegionOption {
  region: Region;
  flag: string;
  label: string;
}

export const regionOptions = (t: Translate, isUsDevice = IS_US_DEVICE): RegionOption[] =>
  REGIONS.map((region) => ({
    region,
    flag: regionFlag(region, isUsDevice),
    label: t(regionLabelKey(region)),
  }));
