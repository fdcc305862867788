/*
 * Turns rarity keys into translated labels for the region that the set's category belongs to.
 */
import { bucketLabel, type BucketLabelContext } from '@app/components/analytics/buckets';
import { CATEGORY_REGION } from '@app/lib/catalog/regions';
import { useTranslation } from '@app/lib/i18n';
import type { SetAnalyticsTabProps } from './types';

/**
 * Fills the parts of the label context that don't vary here; only the region differs from set to
 * set.
 */
const NO_NAMES: Omit<BucketLabelContext, 'region'> = {
  setNames: new Map(),
  seriesNames: new Map(),
  listNames: new Map(),
  otherCount: 0,
};

/** The names of rarities in the set's region. */
export function useRarityName({ categoryId }: SetAnalyticsTabProps['set']): (key: string) => string {
  const { t } = useTranslation();
  return (key) => bucketLabel(t, 'rarity', key, { ...NO_NAMES, region: CATEGORY_REGION[categoryId] });
}
