/*
 * Offers chips that select or deselect the visible cards, all at once or by rarity, while select
 * mode is on. The rarities are counted from the visible ids and the row keys of the surrounding
 * provider, and the taps go to the shared selection. This component keeps no selection of its own.
 */
import { useMemo } from 'react';
import { Chip } from '@app/components/ui/Chip';
import { useTranslation } from '@app/lib/i18n';
import {
  BULK_RARITY_BUCKETS,
  countRaritiesForBulk,
  useBulkRows,
  useBulkSelectActions,
  useBulkSelectMode,
  useSelectionVersion,
  type BulkRarityBucket,
} from '@app/lib/bulkSelect';
import styles from './BulkSelectToolbar.module.css';

/**
 * The Record type demands a label for each bucket, so a new bucket doesn't compile until it has
 * one here.
 */
const LABELS: Readonly<Record<BulkRarityBucket, string>> = {
  Common: 'components.bulkSelectToolbar.rarityCommon',
  Uncommon: 'components.bulkSelectToolbar.rarityUncommon',
  Rare: 'components.bulkSelectToolbar.rarityRare',
  'Rare Holo': 'components.bulkSelectToolbar.rarityRareHolo',
  Promo: 'components.bulkSelectToolbar.rarityPromo',
};

interface Props {
  /** The cards that the list shows at this moment, in its order. */
  visibleCardIds: readonly string[];
}

/** Selects many cards at a tap, while a list is in select mode. */
export const BulkSelectToolbar = (props: Props) => (useBulkSelectMode() ? <Toolbar {...props} /> : null);

function Toolbar({ visibleCardIds }: Props) {
  const { t } = useTranslation();
  const { keys } = useBulkRows();
  const selection = useBulkSelectActions();
  // Called only to draw again when the selection changes: the check for fully selected rarities
  // reads the selection during render, and the memoised counts don't depend on it.
  useSelectionVersion();
  const counts = useMemo(() => countRaritiesForBulk(visibleCardIds, keys), [visibleCardIds, keys]);

  return (
    <div className={styles.chips}>
      <Chip onPress={() => selection.selectAll(visibleCardIds)}>
        {t('components.bulkSelectToolbar.selectAll')}
      </Chip>
      <Chip onPress={selection.deselectAll}>{t('components.bulkSelectToolbar.deselectAll')}</Chip>
      {BULK_RARITY_BUCKETS.filter((bucket) => counts[bucket] > 0).map((bucket) => {
        // A chip works as a switch. If all 5 visible cards of a rarity are selected, the chip is
        // marked and a tap deselects them; if only 3 are, a tap selects the whole rarity.
        const full = selection.isRarityFullySelected(bucket, visibleCardIds, keys);
        // The action is called apart from its object, so it must not rely on "this".
        const press = full ? selection.deselectByRarity : selection.selectByRarity;
        return (
          <Chip key={bucket} selected={full} onPress={() => press(bucket, visibleCardIds, keys)}>
            {`${t(LABELS[bucket])} (${counts[bucket]})`}
          </Chip>
        );
      })}
    </div>
  );
}
