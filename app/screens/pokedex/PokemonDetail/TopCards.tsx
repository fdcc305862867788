/*
 * Shows up to two strips of card tiles for the chosen region, one from topAvailable and one from
 * topOwned, under a shared title with a region toggle. Given a shape, TopCards draws placeholders
 * and leaves the figures alone; without one it draws the real strips, or nothing if no region has
 * any cards to show. Strip turns entries into tiles that open the card, and StripSkeleton copies
 * its layout with the same classes so that little moves when the figures arrive.
 */
import { useNavigation } from '@react-navigation/core';
import { CachedImage } from '@app/components/ui/CachedImage';
import { SkeletonBar, SkeletonGroup, SkeletonLine, SKELETON_RADIUS } from '@app/components/ui/placeholders';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { imageUrl } from '@app/lib/catalog/images';
import { getVariantLabel } from '@app/lib/catalog/variantTypes';
import { formatNumber, useTranslation } from '@app/lib/i18n';
import type { TopCardEntry } from '@app/lib/pokedex/regionStats';
import { Block, RegionToggle } from './Block';
import styles from './PokemonDetail.module.css';
import type { StatsShape } from './statsShape';
import type { PokemonCollectionStats } from './usePokemonCollectionStats';
import type { RegionChoice } from './useRegionChoice';

interface Props {
  stats: PokemonCollectionStats;
  choice: RegionChoice;
  /**
   * Its presence alone switches the block to placeholders.
   */
  shape?: StatsShape;
}

/** The dearest cards of the Pokémon in a region, and the dearest printings that the user has. */
export function TopCards({ stats: { regions, currencySymbol }, choice, shape }: Props) {
  const { t } = useTranslation();
  const title = t('screens:pokemonDetail.topCards');
  // A null top means that the block had nothing to show, so no room is kept for it. With available
  // true and owned false, a single strip is drawn.
  if (shape)
    return (
      shape.top && (
        <Block title={title} accessory={<RegionToggle {...choice} />}>
          <SkeletonGroup>
            {shape.top.available && <StripSkeleton />}
            {shape.top.owned && <StripSkeleton owned />}
          </SkeletonGroup>
        </Block>
      )
    );
  // Looks at all regions, not just the chosen one. If the chosen region is empty but another has
  // cards, the block stays and the user can still reach the toggle.
  const hasAny = Object.values(regions).some((of) => of.topAvailable.length + of.topOwned.length > 0);
  if (!hasAny) return null;
  const { topAvailable, topOwned } = regions[choice.region];
  return (
    <Block title={title} accessory={<RegionToggle {...choice} />}>
      <Strip title={t('screens:pokemonDetail.mostValuable')} cards={topAvailable} symbol={currencySymbol} />
      <Strip title={t('screens:pokemonDetail.mostValuableOwned')} cards={topOwned} symbol={currencySymbol} />
    </Block>
  );
}

/**
 * Hides itself with its title when it has no cards, so either strip can be missing without the
 * other being affected.
 */
function Strip({ title, cards, symbol }: { title: string; cards: readonly TopCardEntry[]; symbol: string }) {
  const navigation = useNavigation();
  if (!cards.length) return null;
  return (
    <>
      <CustomText as="h3" className={styles.stripTitle}>
        {title}
      </CustomText>
      <div className={styles.strip}>
        {cards.map(({ cardId, variant, value, card, setName }) => {
          // Without a variant this stays falsy, and both the line in the tile and the part of the
          // spoken label are dropped.
          const printing = variant && getVariantLabel(variant);
          // The comparison is with null, not with falsy values, so a value of 0 is still formatted
          // as a price while an unknown one gives no price at all.
          const price = value === null ? undefined : symbol + formatNumber(value);
          // The key includes the variant because one card can be listed in several printings. The
          // label joins only the parts that exist, so a card without printing or price is read as
          // its name and set.
          return (
            <Pressable
              key={`${cardId}-${variant}`}
              accessibilityLabel={[card.name, printing, setName, price].filter(Boolean).join(', ')}
              onPress={() => navigation.navigate('Card', { itemId: cardId })}
              className={styles.tile}
            >
              <CachedImage uri={imageUrl(card, 'grid')} loading="lazy" className={styles.picture} />
              <CustomText numberOfLines={1} className={styles.note}>
                {setName}
              </CustomText>
              {printing && (
                <CustomText numberOfLines={1} className={styles.note}>
                  {printing}
                </CustomText>
              )}
              {price && <CustomText className={styles.price}>{price}</CustomText>}
            </Pressable>
          );
        })}
      </div>
    </>
  );
}

/**
 * The numbers serve only as keys; their count sets how many tiles a placeholder strip has.
 */
const TILES = [1, 2, 3, 4];

/**
 * The owned form adds a second note line, where a real tile has its printing between the set name
 * and the price.
 */
const StripSkeleton = ({ owned = false }: { owned?: boolean }) => (
  <>
    <SkeletonLine width={120} className={styles.stripTitle} />
    <div className={styles.strip}>
      {TILES.map((tile) => (
        <div key={tile} className={styles.tile}>
          <SkeletonBar width={80} height={112} radius={SKELETON_RADIUS.media} />
          <SkeletonLine width={64} className={styles.note} />
          {owned && <SkeletonLine width={44} className={styles.note} />}
          <SkeletonLine width={40} className={styles.price} />
        </div>
      ))}
    </div>
  </>
);
