/*
 * Draws a row of buttons, one for each region handed in, labelled and coloured for that region. It
 * decides nothing about which regions belong there and doesn't navigate: the caller supplies the
 * list and receives the pressed region.
 */
import type { CSSProperties } from 'react';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import type { Region } from '@app/lib/catalog/regions';
import { REGION_TINT } from '@app/lib/catalog/regionTints';
import { useTranslation } from '@app/lib/i18n';
import { useIsDark } from '@app/theme';
import styles from './PokemonDetail.module.css';

const LABELS: Readonly<Record<Region, string>> = {
  en: 'screens:pokemonDetail.englishCards',
  jp: 'screens:pokemonDetail.japaneseCards',
  zh: 'screens:pokemonDetail.chineseCards',
};

interface Props {
  regions: readonly Region[];
  onPress: (region: Region) => void;
}

/** The ways to the cards of this Pokémon, one for each region that has any. */
export function ViewCards({ regions, onPress }: Props) {
  const { t } = useTranslation();
  // The theme hook runs once per render, outside the map, so the number of regions doesn't affect
  // the order of hooks.
  const tints = REGION_TINT[useIsDark() ? 'dark' : 'light'];
  return (
    <div className={styles.viewCards}>
      {regions.map((region) => {
        const { background, border, text } = tints[region];
        // Set inline because the colours depend on both region and theme.
        const look: CSSProperties = { background, borderColor: border, color: text };
        return (
          <Pressable key={region} className={styles.viewButton} style={look} onPress={() => onPress(region)}>
            <CustomText numberOfLines={3}>{t(LABELS[region])}</CustomText>
          </Pressable>
        );
      })}
    </div>
  );
}
