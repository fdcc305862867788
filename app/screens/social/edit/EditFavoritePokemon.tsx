/** Chooses the one Pokémon that the user's profile names. */
import { useMemo, useState } from 'react';
import { useNavigation } from '@react-navigation/core';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { Pressable } from '@app/components/ui/Pressable';
import { SearchBar } from '@app/components/ui/SearchBar';
import { useHeard } from '@app/components/ui/SearchBar/useHeard';
import { CustomText } from '@app/components/ui/Text';
import { withoutMarks } from '@app/lib/catalog/search/text';
import { useTranslation } from '@app/lib/i18n';
import { getAllPokedex, isRegionalForm, type PokedexEntry } from '@app/lib/pokedex/species';
import { colorOfType } from '@app/lib/pokedex/typeColors';
import { setOwnSocial, useOwnSocial } from '@app/lib/social/ownSocial';
import styles from './edit.module.css';
import { EditProfileHeader } from './EditProfileHeader';
import { Picker } from './Picker';

/**
 * Given to the virtualised list as the height of every row, so the `species` style has to agree
 * with it. The name in a row is held to one line for the same reason: a wrapped name would need
 * more room.
 */
const ROW_HEIGHT = 48;

/**
 * A tap is the whole edit: it stores the choice and leaves the screen, so there is no button to
 * save.
 */
export default function EditFavoritePokemon() {
  const { t } = useTranslation();
  const navigation = useNavigation();
  // Null covers both a profile that isn't there yet and one without a favourite. In either case no
  // row is ticked and the row that clears the choice is hidden.
  const selected = useOwnSocial()?.favoritePokemon ?? null;
  const [search, setSearch] = useState('');
  // Goes through the whole Pokédex, so it is repeated only when the search text changes, not on
  // other renders.
  const found = useMemo(() => findSpecies(search), [search]);
  const none = t('screens:ownProfile.noPokemonMatch');
  const count = found.length;
  // While the search is blank the first argument is blank too, so the full list isn't reported as
  // a result. Otherwise it is the number found, or the same text that is shown in place of rows.
  useHeard(search.trim() && (count > 0 ? t('screens:pokedex.pokemonCount', { count }) : none), search.trim());

  function choose(favoritePokemon: number | null) {
    // Tapping the present favourite stores nothing but still goes back. The save isn't awaited, so
    // the screen closes at once whatever becomes of it. Null clears the favourite.
    if (favoritePokemon !== selected) void setOwnSocial({ favoritePokemon });
    navigation.goBack();
  }

  return (
    <>
      <EditProfileHeader title={t('screens:ownProfile.favoritePokemon')} />
      <Picker
        header={
          <>
            <SearchBar
              value={search}
              onChangeText={setSearch}
              placeholder={t('screens:ownProfile.searchPokemon')}
            />
            {selected !== null && (
              <Pressable className={styles.species} onPress={() => choose(null)}>
                <MaterialDesignIcons name="close-circle-outline" size={20} />
                {t('screens:ownProfile.noFavorite')}
              </Pressable>
            )}
          </>
        }
        data={found}
        keyExtractor={({ id }) => id}
        rowHeight={ROW_HEIGHT}
        renderItem={(entry) => (
          <Species
            entry={entry}
            isSelected={entry.speciesId === selected}
            onPress={() => choose(entry.speciesId)}
          />
        )}
        empty={
          <CustomText as="p" className={styles.nothing}>
            {none}
          </CustomText>
        }
      />
    </>
  );
}

/** By a part of the name, or by the whole number. Regional forms go with their species. */
function findSpecies(search: string): PokedexEntry[] {
  // Search text and names go through the same function, so a name is found whether or not its
  // marks are typed. A blank search is part of every name and therefore gives the whole list. The
  // number must match in full: "25" doesn't find "125".
  const wanted = withoutMarks(search.trim());
  return getAllPokedex().filter(
    ({ id, name }) => !isRegionalForm(id) && (withoutMarks(name).includes(wanted) || id === wanted),
  );
}

interface SpeciesProps {
  /**
   * Its `id` serves as list key and printed number, while `speciesId` is what gets stored and
   * compared with the favourite.
   */
  entry: PokedexEntry;
  isSelected: boolean;
  onPress: () => void;
}

const Species = ({ entry, isSelected, onPress }: SpeciesProps) => (
  <Pressable
    accessibilityLabel={entry.name}
    aria-pressed={isSelected}
    className={styles.species}
    onPress={onPress}
  >
    <span className={styles.type} style={{ background: colorOfType(entry.typePrimary) }} />
    <CustomText numberOfLines={1} className={styles.speciesName}>
      {entry.name}
    </CustomText>
    <CustomText tabular className={styles.subtle}>
      #{entry.id}
    </CustomText>
    <span className={styles.check}>
      {isSelected && <MaterialDesignIcons name="check" size={20} color="var(--primary)" />}
    </span>
  </Pressable>
);
