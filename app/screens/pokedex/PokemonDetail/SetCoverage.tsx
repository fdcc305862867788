/*
 * Shows, for each region in which the Pokémon occurs in at least one set, a foldable block with a
 * summary and a row per set. SetCoverage filters REGIONS, which also fixes the order of the
 * blocks, and gives each remaining region its own slice of the stats. The figures come ready made
 * from the caller, so nothing is fetched or added up here. Pressing a row opens its set.
 */
import { useNavigation } from '@react-navigation/core';
import { CollapseChevron, Collapsible, useCollapsedPref } from '@app/components/ui/Collapsible';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { REGIONS, type Region } from '@app/lib/catalog/regions';
import { useTranslation } from '@app/lib/i18n';
import type { PokemonRegionStats, RegionStats } from '@app/lib/pokedex/regionStats';
import { Block } from './Block';
import styles from './PokemonDetail.module.css';

const TITLES: Readonly<Record<Region, string>> = {
  en: 'screens:pokemonDetail.setCoverageEn',
  jp: 'screens:pokemonDetail.setCoverageJp',
  zh: 'screens:pokemonDetail.setCoverageZh',
};
/**
 * A key of its own for each region lets one block be folded while the others stay open.
 */
const KEYS: Readonly<Record<Region, string>> = {
  en: 'pokemonDetail.setCoverageEnCollapsed',
  jp: 'pokemonDetail.setCoverageJpCollapsed',
  zh: 'pokemonDetail.setCoverageZhCollapsed',
};

/** The sets in which the Pokémon appears, with what the user has of its cards there. */
export const SetCoverage = ({ regions }: { regions: RegionStats }) =>
  REGIONS.filter((region) => regions[region].setsAppeared > 0).map((region) => (
    <RegionSets key={region} region={region} stats={regions[region]} />
  ));

/**
 * A component rather than inline markup in the map above, because the number of regions that pass
 * the filter can change and hooks may not be called a varying number of times.
 */
function RegionSets({ region, stats }: { region: Region; stats: PokemonRegionStats }) {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const [isCollapsed, toggle] = useCollapsedPref(KEYS[region]);
  // The new names are those the translated summary expects. With 5 of 12 sets begun and 2 of them
  // finished, collected is 5, total 12 and count 2; with count at 0 the shorter text is used.
  const {
    setCoverage,
    setsWithCollection: collected,
    setsAppeared: total,
    setsFullyCollected: count,
  } = stats;
  const title = t(TITLES[region]);
  // A row such as 7/7 gets data-complete. For 3/7 the false becomes undefined, so React omits the
  // attribute; otherwise it would write the text "false", which a selector for the mere presence
  // of the attribute would match.
  return (
    <div className={styles.folding}>
      <Block title={title}>
        <CollapseChevron expanded={!isCollapsed} onPress={toggle} label={title} />
        <CustomText variant="bodySmall" className={styles.subtle}>
          {count > 0
            ? t('screens:pokemonDetail.setsSummaryWithComplete', { collected, total, count })
            : t('screens:pokemonDetail.setsSummary', { collected, total })}
        </CustomText>
        <Collapsible expanded={!isCollapsed}>
          {setCoverage.map(({ setId, setName, collectedForPokemon, totalForPokemon }) => (
            <Pressable
              key={setId}
              accessibilityLabel={t('screens:pokemonDetail.setCoverageRowA11y', {
                set: setName,
                collected: collectedForPokemon,
                total: totalForPokemon,
              })}
              onPress={() => navigation.navigate('Set', { setId })}
              className={styles.set}
            >
              <CustomText numberOfLines={1}>{setName}</CustomText>
              <CustomText
                variant="bodySmall"
                data-complete={collectedForPokemon >= totalForPokemon || undefined}
              >
                {collectedForPokemon}/{totalForPokemon}
              </CustomText>
            </Pressable>
          ))}
        </Collapsible>
      </Block>
    </div>
  );
}
