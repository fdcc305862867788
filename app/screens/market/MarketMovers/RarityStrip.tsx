/*
 * Shows one chip per rarity with the share of its cards that moved in the chosen direction, and
 * lets the user pick one as a filter. The selection lives in the parent: a tap reports a bucket
 * id, or null to clear it, and the new `selected` comes back as a prop. Three placeholder chips
 * are drawn while an empty list is loading.
 */
import { memo } from 'react';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { SKELETON_RADIUS, SkeletonBar, SkeletonGroup } from '@app/components/ui/placeholders';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import type { MoverDirection } from '@app/lib/catalog/market/moves';
import { useTranslation } from '@app/lib/i18n';
import type { RarityBreadth } from '@app/lib/market/movers';
import styles from './MarketMovers.module.css';

interface Props {
  rarities: readonly RarityBreadth[];
  loading: boolean;
  direction: MoverDirection;
  selected: string | null;
  onSelect: (bucketId: string | null) => void;
}

/** Stands for the name while its sentence is written: only the name gives way where there is little room. */
const NAME = '\0';

/** How many of each rarity's cards moved. A tap shows only those. */
export const RarityStrip = memo(function RarityStrip({
  rarities,
  loading,
  direction,
  selected,
  onSelect,
}: Props) {
  const { t } = useTranslation();
  if (!loading && rarities.length === 0) return null;
  // The base of two translation keys. Gainers use `chip` and `chipA11y`, losers `chipDown` and
  // `chipDownA11y`.
  const chip = `components.market.rarity.chip${direction === 'gainers' ? '' : 'Down'}`;
  return (
    <section>
      <CustomText as="h2" variant="section" numberOfLines={1} className={styles.title}>
        {t('components.market.rarity.title')}
      </CustomText>
      {rarities.length === 0 ? (
        <SkeletonGroup className={styles.chips} testID="rarity-skeleton">
          {[0, 1, 2].map((place) => (
            <SkeletonBar key={place} width={120} height={32} radius={SKELETON_RADIUS.block} />
          ))}
        </SkeletonGroup>
      ) : (
        <div className={styles.chips}>
          {rarities.map(({ bucketId, label, sharePct: pct }) => {
            const isSelected = bucketId === selected;
            // The sentence is translated with the marker in place of the name and then cut there,
            // which leaves the word order to each language. A text such as "40% of NAME rose"
            // gives "40% of " and " rose", with the label rendered between them as its own
            // element. If the name comes first or last, the part on that side is empty and its
            // span is skipped. Text after a second marker would be lost, so a translation may use
            // the name once.
            const [before, after] = t(chip, { pct, rarity: NAME }).split(NAME);
            // A tap on the selected chip clears the filter, and the spoken label changes to say
            // so.
            return (
              <Pressable
                key={bucketId}
                accessibilityLabel={
                  isSelected
                    ? t('components.market.rarity.clearA11y', { rarity: label })
                    : t(`${chip}A11y`, { rarity: label, pct })
                }
                onPress={() => onSelect(isSelected ? null : bucketId)}
                className={styles.chip}
                data-active={isSelected || undefined}
              >
                {isSelected && <MaterialDesignIcons name="check" size={16} color="var(--primary-text)" />}
                {before && <span>{before}</span>}
                <CustomText numberOfLines={1}>{label}</CustomText>
                {after && <span>{after}</span>}
              </Pressable>
            );
          })}
        </div>
      )}
    </section>
  );
});
