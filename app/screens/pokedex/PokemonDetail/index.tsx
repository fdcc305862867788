/** The screen of one Pokémon: its facts, its family, and the user's cards of it in each region. */
import { useEffect, useMemo, useRef, useState } from 'react';
import { useNavigation, useRoute, type NavigationProp, type RouteProp } from '@react-navigation/core';
import { setRegion } from '@app/actions/collectionActions';
import { AppbarHeader, BackAction, HeaderScrollShadow, HeaderTitleBlock } from '@app/components/ui/Header';
import { ScrollView } from '@app/components/ui/scroll';
import { CustomText } from '@app/components/ui/Text';
import { useReadyRegions } from '@app/lib/catalog/hooks';
import { REGIONS, type Region } from '@app/lib/catalog/regions';
import { useTranslation } from '@app/lib/i18n';
import {
  getEvolutionChain,
  getPokedexById,
  isRegionalForm,
  type PokedexEntry,
} from '@app/lib/pokedex/species';
import { buildEvolutionTree } from '@app/lib/pokedex/evolutionTree';
import type { RouteParams } from '@app/navigation/routes';
import { useAppDispatch } from '@app/store/useAppState';
import { useWhenChanged } from '@app/utils/hiddenScreens';
import { liveValue } from '@app/utils/liveValue';
import { CollectionBlock } from './CollectionBlock';
import { Facts } from './Facts';
import { Family } from './Family';
import styles from './PokemonDetail.module.css';
import { RarityBlock } from './RarityBlock';
import { SetCoverage } from './SetCoverage';
import { defaultStatsShape, getLastStatsShape, rememberStatsShape } from './statsShape';
import { TopCards } from './TopCards';
import { useRegionChoice } from './useRegionChoice';
import { usePokemonCollectionStats } from './usePokemonCollectionStats';
import { ViewCards } from './ViewCards';

/**
 * Looks up the route's Pokémon and leaves the rest to Content, which is rendered only when the
 * entry exists. Its hooks can therefore rely on a defined entry. Missing params and an unknown id
 * both end in the not-found text.
 */
export default function PokemonDetail() {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const { params } = useRoute<RouteProp<RouteParams, 'PokemonDetail'>>();
  const entry = getPokedexById().get(params?.pokemonId);
  // The initialiser creates the value once for the life of the screen. The scroll view and the
  // header's shadow have to be given the same object.
  const [scrollY] = useState(() => liveValue(0));
  const scroller = useRef<HTMLDivElement>(null);
  // The same screen is used when the user chooses a relative, so it has to return to its top.
  useWhenChanged(params?.pokemonId, () => scroller.current?.scrollTo({ top: 0 }));
  return (
    <>
      <AppbarHeader start={<BackAction onPress={navigation.goBack} />}>
        {entry && <HeaderTitleBlock title={entry.name} subtitle={`#${entry.dexNumber}`} />}
      </AppbarHeader>
      <HeaderScrollShadow scrollY={scrollY} />
      {entry ? (
        <ScrollView ref={scroller} scrollY={scrollY}>
          <Content entry={entry} />
        </ScrollView>
      ) : (
        <CustomText as="p" className={styles.notFound}>
          {t('screens:pokemonDetail.notFound')}
        </CustomText>
      )}
    </>
  );
}

/**
 * Not keyed by the Pokémon, so it stays mounted, with its state, when a relative is chosen.
 * Whatever belongs to a single Pokémon has to depend on entry.id.
 */
function Content({ entry }: { entry: PokedexEntry }) {
  const navigation = useNavigation<NavigationProp<RouteParams, 'PokemonDetail'>>();
  const dispatch = useAppDispatch();
  const stats = usePokemonCollectionStats(entry.id);
  const { regions, loading, totalCards } = stats;
  const tree = useMemo(() => buildEvolutionTree(getEvolutionChain(entry)), [entry]);
  const byId = getPokedexById();
  // A regional form's id is taken to be the base id plus lower-case letters: stripping them turns
  // an id like '37a' into '37'. For other Pokémon base stays undefined.
  const base = isRegionalForm(entry.id) ? byId.get(entry.id.replace(/[a-z]+$/, '')) : undefined;
  // An id without an entry becomes an empty array, which flatMap removes, so forms holds only real
  // entries in their given order.
  const forms = (entry.regionalForms ?? []).flatMap((id) => byId.get(id) ?? []);

  // Rarities and top cards have separate choices under separate names, so switching the region of
  // one block leaves the other as it is. Each passes its own test of what counts as data.
  const rarity = useRegionChoice('rarityRegion', entry.id, regions, (of) => of.rarityBreakdown.length > 0);
  const top = useRegionChoice(
    'topCardsRegion',
    entry.id,
    regions,
    (of) => of.topAvailable.length + of.topOwned.length > 0,
  );
  // Waits for loading to end so that partial figures don't replace a remembered shape. The shown
  // region is a dependency because the shape records which strips that region has.
  useEffect(() => {
    if (!loading) rememberStatsShape(entry.id, stats, top.region);
  }, [entry.id, loading, stats, top.region]);

  // Used both to choose the buttons and to size the first placeholder. A region loses its button
  // only when loading is over, its catalogue is ready and it counts no cards.
  const installed = useReadyRegions();
  // Regions that aren't downloaded yet may have cards, too.
  const mayHaveCards = (region: Region) =>
    loading || regions[region].totalCards > 0 || !installed.includes(region);
  // Placeholders are for the case with nothing to show yet. If cards are already counted while
  // loading goes on, the real figures are drawn. A Pokémon seen before gets its last shape, a new
  // one a default based on the number of ready catalogues.
  const shape =
    loading && totalCards === 0
      ? (getLastStatsShape(entry.id) ?? defaultStatsShape(installed.length))
      : undefined;

  // Changes the params of this route instead of adding a screen, so going back leaves the page
  // rather than stepping through each relative. Pressing the Pokémon already shown does nothing.
  const open = ({ id }: PokedexEntry) => {
    if (id !== entry.id) navigation.setParams({ pokemonId: id });
  };
  // The region isn't among the route params, so it goes into the store before the navigation.
  // Number drops leading zeros: '0025' is searched as 25. Without a rarity the filter key is left
  // out altogether.
  const viewCards = (region: Region, rarityFilter?: string) => {
    dispatch(setRegion(region));
    navigation.navigate('SearchAttributes', {
      searchQuery: `Pokédex #:  ${Number(entry.dexNumber)}`,
      dexId: entry.id,
      arrowOnlyBack: true,
      ...(rarityFilter && { rarityFilter }),
    });
  };
  // The rarity and set blocks take no shape, so they appear only once there are cards. The blocks
  // above them are rendered from the start.
  return (
    <div className={styles.content}>
      <Facts entry={entry} />
      <ViewCards regions={REGIONS.filter(mayHaveCards)} onPress={viewCards} />
      <CollectionBlock stats={stats} shape={shape} />
      <Family tree={tree} shown={entry} base={base} forms={forms} onPress={open} />
      <TopCards stats={stats} choice={top} shape={shape} />
      {totalCards > 0 && (
        <>
          <RarityBlock
            rarities={regions[rarity.region].rarityBreakdown}
            choice={rarity}
            onPress={(bucket) => viewCards(rarity.region, bucket)}
          />
          <SetCoverage regions={regions} />
        </>
      )}
    </div>
  );
}
