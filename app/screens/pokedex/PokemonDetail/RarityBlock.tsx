/*
 * Lists rarities with their symbol, name and progress, beside a switch for the region. It draws
 * the rows in the order given and keeps no state, so the caller has to pass new `rarities` when
 * the region in `choice` changes.
 */
import { CachedImage } from '@app/components/ui/CachedImage';
import { ProgressBar } from '@app/components/ui/placeholders';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import type { RarityBreakdownEntry } from '@app/lib/pokedex/regionStats';
import { Block, RegionToggle } from './Block';
import styles from './PokemonDetail.module.css';
import type { RegionChoice } from './useRegionChoice';

/**
 * Multiplied by each rarity's `imageScale`: a scale of 1.5 gives a symbol of 21 by 21.
 */
const SYMBOL = 14;

interface Props {
  /**
   * Each entry needs a `total` above 0, since its progress is divided by it.
   */
  rarities: readonly RarityBreakdownEntry[];
  choice: RegionChoice;
  /** Opens the cards of a rarity. */
  onPress: (bucket: string) => void;
}

/**
 * The spoken label shares its text with rows about sets, which is why the rarity's name is passed
 * as `set`.
 */
export function RarityBlock({ rarities, choice, onPress }: Props) {
  const { t } = useTranslation();
  return (
    <Block title={t('screens:pokemonDetail.rarity')} accessory={<RegionToggle {...choice} />}>
      {rarities.map(({ id, label, image, imageScale, total, collected }) => (
        <Pressable
          key={id}
          accessibilityLabel={t('screens:pokemonDetail.setCoverageRowA11y', { set: label, collected, total })}
          onPress={() => onPress(id)}
          className={styles.rarity}
        >
          <span className={styles.symbol}>
            <CachedImage uri={image} width={SYMBOL * imageScale} height={SYMBOL * imageScale} />
          </span>
          <CustomText numberOfLines={2} className={styles.rarityName}>
            {label}
          </CustomText>
          <ProgressBar progress={collected / total} height={6} className={styles.bar} />
          <CustomText variant="bodySmall" className={styles.count}>
            {collected}/{total}
          </CustomText>
        </Pressable>
      ))}
    </Block>
  );
}
