/*
 * Turns a catalogue item into titled groups of links that lead to a Pokédex page or to a search
 * for cards with the same attribute. Small builders inside the hook make the links for species
 * numbers, evolutions and plain search terms, and the list of facts sets them under translated
 * titles in the order of display. Groups are listed whether or not the item has anything for them,
 * and the last step drops the empty ones. The hook keeps no state of its own; everything follows
 * from the item and the language.
 */
import { useNavigation } from '@react-navigation/core';
import { SEALED_TYPE_ATTRIBUTE } from '@app/lib/catalog/attributeQuery';
import type { CatalogItem } from '@app/lib/catalog/queries';
import { useTranslation } from '@app/lib/i18n';
import {
  getEvolutions,
  getPokedexById,
  speciesNumbers,
  speciesOfDexId,
  type DexId,
  type PokedexEntry,
} from '@app/lib/pokedex/species';

export interface FactLink {
  text: string;
  /** The label for screen readers. */
  label: string;
  onPress: () => void;
}

interface Fact {
  title: string;
  /** Tells screen readers where the links lead. */
  hint: string;
  /**
   * May be empty while the facts are put together, but not in what `useFacts` returns.
   */
  links: readonly FactLink[];
  /** The links are energy types, which are shown in their colours. */
  isType?: boolean;
}

/** The catalogue's facts about a card. Each of them leads to the cards that share it. */
export function useFacts(item: CatalogItem): Fact[] {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const { dexIds, types, subtypes, rarity, artist, productType, sealedType } = item;

  // The query is the attribute, a colon, two blanks and the term: 'Type' and 'Fire' give "Type:
  // Fire".
  const search = (attribute: string, term: string | number, dexId?: DexId) =>
    navigation.navigate('SearchAttributes', { searchQuery: `${attribute}:  ${term}`, dexId });
  /** A species that the Pokédex doesn't know leads to a search for its cards. */
  function openPokemon(pokemonId: DexId) {
    if (getPokedexById().has(pokemonId)) navigation.navigate('PokemonDetail', { pokemonId });
    else search('Pokédex #', speciesOfDexId(pokemonId)!);
  }

  const species = speciesNumbers(dexIds).map((number) => ({
    text: String(number),
    label: t('screens:card.pokedexNumberA11y', { number }),
    // The link shows a species number, but the page needs a dex id, so the first id with that
    // number is looked up. The assertion holds as long as `speciesNumbers` returns only numbers
    // that belong to these same ids.
    onPress: () => openPokemon(dexIds.find((dexId) => speciesOfDexId(dexId) === number)!),
  }));
  // An entry brings its own id, so unlike the species links these need no way back from a number.
  const family = (entries: readonly PokedexEntry[], labelOf: (name: string) => string) =>
    entries.map(({ id, name }) => ({ text: name, label: labelOf(name), onPress: () => openPokemon(id) }));
  // The term is both the text on the screen and what is searched for; `labelOf` changes only what
  // a screen reader says.
  const searches = (attribute: string, terms: readonly string[], labelOf: (term: string) => string) =>
    terms.map((term) => ({ text: term, label: labelOf(term), onPress: () => search(attribute, term) }));

  // Both conditions must hold, or `kind` stays undefined and the first group ends up without
  // links.
  const kind = productType === 2 && sealedType ? t(`screens:card.sealedTypes.${sealedType}`) : undefined;
  const evolutions = getEvolutions(dexIds);
  const toSearch = t('screens:card.searchAttributeHint');
  const toPokedex = t('screens:card.viewInPokedexHint');

  const facts: Fact[] = [
    {
      title: t('screens:card.sealedType'),
      hint: toSearch,
      links: kind
        ? [
            {
              text: kind,
              label: t('screens:card.sealedTypeTitle', { type: kind }),
              // Searches for the raw type and not for its translated name, so the query is the
              // same in every language. `sealedType` can't be empty here, since `kind` is set only
              // when it isn't.
              onPress: () => search(SEALED_TYPE_ATTRIBUTE, sealedType!),
            },
          ]
        : [],
    },
    {
      title: species.length > 1 ? t('screens:card.pokedexNumbers') : t('screens:card.pokedexNumber'),
      hint: toPokedex,
      links: species,
    },
    {
      title: types.length > 1 ? t('screens:card.types') : t('screens:card.type'),
      hint: toSearch,
      links: searches('Type', types, (type) => t('screens:card.typeA11y', { type })),
      isType: true,
    },
    {
      title: subtypes.length > 1 ? t('screens:card.subtypes') : t('screens:card.subtype'),
      hint: toSearch,
      links: searches('Subtype', subtypes, (subtype) => t('screens:card.subtypeA11y', { subtype })),
    },
    {
      title: t('screens:card.evolvesFrom'),
      hint: toPokedex,
      links: family(evolutions?.from ? [evolutions.from] : [], (name) =>
        t('screens:card.evolvesFromA11y', { name }),
      ),
    },
    {
      title: t('screens:card.evolvesTo'),
      hint: toPokedex,
      links: family(evolutions?.to ?? [], (name) => t('screens:card.evolvesToA11y', { name })),
    },
    {
      title: t('screens:card.rarity'),
      hint: toSearch,
      links: searches('Rarity', rarity ? [rarity] : [], (name) =>
        t('screens:card.rarityA11y', { rarity: name }),
      ),
    },
    {
      title: t('screens:card.artist'),
      hint: toSearch,
      links: searches('Artist', artist ? [artist] : [], (name) =>
        t('screens:card.artistA11y', { artist: name }),
      ),
    },
  ];
  // A card without an artist, for example, has an empty 'artist' group, which goes here together
  // with its title.
  return facts.filter(({ links }) => links.length > 0);
}
