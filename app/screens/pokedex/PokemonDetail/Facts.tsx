/*
 * Lays out a species' types, status and generation as chips, and its height, weight and genus as
 * plain figures. Each chip opens the Pokédex with a single route parameter, from which that screen
 * builds its filters. The figures are pairs of label and value that `Figures` turns into a list.
 */
import type { CSSProperties } from 'react';
import { useNavigation } from '@react-navigation/core';
import { generationName, regionOfGeneration } from '@app/components/pokedex/generationName';
import { Chip } from '@app/components/ui/Chip';
import { CustomText } from '@app/components/ui/Text';
import { formatUnit, useTranslation } from '@app/lib/i18n';
import { statusesOf, type PokedexStatus } from '@app/lib/pokedex/filter';
import type { PokedexEntry } from '@app/lib/pokedex/species';
import { POKEMON_TYPE_COLORS, textOnType } from '@app/lib/pokedex/typeColors';
import type { RouteParams } from '@app/navigation/routes';
import { Block } from './Block';
import { Figures } from './Figures';
import styles from './PokemonDetail.module.css';

/**
 * Spoken labels for the status chips. The text that is seen on them comes from other keys.
 */
const STATUS_LABELS: Readonly<Record<PokedexStatus, string>> = {
  legendary: 'screens:pokemonDetail.filterLegendaryA11y',
  mythical: 'screens:pokemonDetail.filterMythicalA11y',
  baby: 'screens:pokemonDetail.filterBabyA11y',
};

/**
 * The cast allows a lookup by any string. A type without a colour gives undefined, and its chip
 * keeps the usual look. The text colour is worked out from the background, so the two have to be
 * set together.
 */
function lookOfType(type: string): CSSProperties | undefined {
  const color = (POKEMON_TYPE_COLORS as Readonly<Record<string, string>>)[type];
  return color ? { background: color, borderColor: color, color: textOnType(color) } : undefined;
}

/** The species' facts. Types, status and generation lead back to the Pokédex, filtered by them alone. */
export function Facts({ entry }: { entry: PokedexEntry }) {
  const { t, currentLanguage } = useTranslation();
  const navigation = useNavigation();
  // `pop` returns to a Pokédex that is already in the stack instead of putting a second one on
  // top, and `merge` keeps the params it has. The Pokédex clears its filter params once it has
  // taken them over, so an earlier filter doesn't mix with the new one.
  const openPokedex = (filter: RouteParams['Pokedex']) =>
    navigation.navigate('Pokedex', filter, { pop: true, merge: true });

  // A species with a single type has null as its second, which must not become a chip.
  const types = [entry.typePrimary, entry.typeSecondary].filter((type) => type !== null);
  const region = regionOfGeneration(entry.generationId);
  // Without a region the name stands alone, with no dot after it.
  const generation = [generationName(entry.generationId, t), region].filter(Boolean).join(' · ');
  // Height is passed on as metres and weight as kilograms. A species without a genus has only
  // these two rows.
  const facts = [
    [t('screens:pokemonDetail.height'), formatUnit(entry.height, 'meter', currentLanguage)],
    [t('screens:pokemonDetail.weight'), formatUnit(entry.weight, 'kilogram', currentLanguage)],
    ...(entry.genus ? [[t('screens:pokemonDetail.genus'), entry.genus]] : []),
  ];
  return (
    <Block
      title={t('screens:pokemonDetail.info')}
      accessory={
        <CustomText lang="ja" className={styles.subtle}>
          {entry.nameJapanese}
        </CustomText>
      }
    >
      <div className={styles.chips}>
        {types.map((type) => (
          <Chip
            key={type}
            style={lookOfType(type)}
            accessibilityLabel={t('screens:pokemonDetail.filterByTypeA11y', { type })}
            onPress={() => openPokedex({ typeFilter: type })}
          >
            {type}
          </Chip>
        ))}
        {statusesOf(entry).map((status) => (
          <Chip
            key={status}
            accessibilityLabel={t(STATUS_LABELS[status])}
            onPress={() => openPokedex({ specialFilter: status })}
          >
            {t(`screens:pokedex.${status}`)}
          </Chip>
        ))}
        <Chip
          accessibilityLabel={t('screens:pokemonDetail.filterByGenerationA11y', { generation })}
          onPress={() => openPokedex({ generationFilter: entry.generationId })}
        >
          {generation}
        </Chip>
      </div>
      <Figures figures={facts} className={styles.facts} />
    </Block>
  );
}
