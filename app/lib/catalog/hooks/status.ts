/** How each category stands; a screen renders only when what it asked for has changed. */
import { useMemo, useSyncExternalStore } from 'react';
import { CATEGORY_IDS, REGION_CATEGORY, REGIONS, type CategoryId, type Region } from '../regions';
import {
  getCatalogStatus,
  getPricedAt,
  isCategoryReady,
  subscribeCatalogStatus,
  subscribePricedAt,
  type CatalogStatus,
  type CategoryPhase,
  type InstallStatus,
} from '../status';
import { getVariantTypesVersion, subscribeVariantTypes } from '../variantTypes';

const useStatus = <Value extends string | number | boolean | null | undefined>(
  select: (status: CatalogStatus) => Value,
): Value => useSyncExternalStore(subscribeCatalogStatus, () => select(getCatalogStatus()));

export const useCatalogVersion = (category: CategoryId): number =>
  useStatus(({ catalogVersion }) => catalogVersion[category]);

export const useValuesVersion = (category: CategoryId): number =>
  useStatus(({ valuesVersion }) => valuesVersion[category]);

export const useHashVersion = (category: CategoryId): number =>
  useStatus(({ hashVersion }) => hashVersion[category]);

/** When the category's prices were last brought up to date, in milliseconds. */
export const useValuesSyncedAt = (category: CategoryId): number | undefined =>
  useStatus(({ valuesSyncedAt }) => valuesSyncedAt[category]);

/** When the device last had all prices that there were. */
export const usePricedAt = (): number | null => useSyncExternalStore(subscribePricedAt, getPricedAt);

export const useCategoryReady = (category: CategoryId): boolean => useStatus(() => isCategoryReady(category));

/** The regions whose cards are on the device. */
export function useReadyRegions(): readonly Region[] {
  const ready = useStatus(() => REGIONS.filter((region) => isCategoryReady(REGION_CATEGORY[region])).join());
  return useMemo(() => REGIONS.filter((region) => ready.split(',').includes(region)), [ready]);
}

export const useCategoryPhase = (category: CategoryId): CategoryPhase =>
  useStatus((status) => status.category[category].status);

const percent = (progress: number) => Math.floor(progress * 100);

export const useCategoryPercent = (category: CategoryId): number =>
  useStatus((status) => percent(status.category[category].progress));

/** Each step of an install from 0 to 100: the download is the first half of its progress. */
export const useCategoryDisplayPercent = (category: CategoryId): number =>
  useStatus(({ category: { [category]: install } }) =>
    install.status === 'downloading'
      ? Math.min(percent(install.progress / 0.5), 100)
      : percent(install.progress),
  );

export const useCategoryError = (category: CategoryId): string | null =>
  useStatus((status) => status.category[category].error);

export const useCategoryErrorKind = (category: CategoryId): InstallStatus['errorKind'] =>
  useStatus((status) => status.category[category].errorKind);

export const useHashPhase = (category: CategoryId): CategoryPhase =>
  useStatus(({ hash }) => hash[category].status);

/** Another text whenever cards or sets of any category have changed. */
export const useAnyCatalogVersion = (): string =>
  useStatus(({ catalogVersion }) => CATEGORY_IDS.map((category) => catalogVersion[category]).join(':'));

/** Another text whenever cards, sets or prices of any category have changed. */
export const useAnyValuesVersion = (): string =>
  useStatus(({ catalogVersion, valuesVersion }) =>
    CATEGORY_IDS.map((category) => `${catalogVersion[category]}.${valuesVersion[category]}`).join(':'),
  );

/** A version that changes whenever printings get other names or another order. */
export const useVariantTypesVersion = (): number =>
  useSyncExternalStore(subscribeVariantTypes, getVariantTypesVersion);
