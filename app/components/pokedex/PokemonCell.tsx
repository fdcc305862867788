/*
 * Draws one Pokédex entry as a button coloured by its types. The first type's colour goes to the
 * stylesheet as the --type property and also fills the first dot. Tapping hands the whole entry
 * back, so one handler can serve a full list, and memo skips a cell as long as its props, that
 * handler included, keep their identity.
 */
import { memo, type CSSProperties } from 'react';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import type { PokedexEntry } from '@app/lib/pokedex/species';
import { colorOfType } from '@app/lib/pokedex/typeColors';
import { classNames } from '@app/utils/classNames';
import styles from './PokemonCell.module.css';

interface Props {
  pokemon: PokedexEntry;
  onPress: (pokemon: PokedexEntry) => void;
  /** Outlined as the one that the screen shows. */
  isCurrent?: boolean;
  numberOfLines?: number;
  className?: string;
  accessibilityLabel?: string;
}

/** A species or regional form: its number, its name, and its types as colours. */
export const PokemonCell = memo(function PokemonCell({
  pokemon,
  onPress,
  isCurrent = false,
  numberOfLines = 2,
  className,
  accessibilityLabel = `#${pokemon.dexNumber} ${pokemon.name}`,
}: Props) {
  // Grey stands in when the first type has no known colour, so the edge and the first dot always
  // have one.
  const edge = colorOfType(pokemon.typePrimary) ?? '#888';
  const second = colorOfType(pokemon.typeSecondary);
  return (
    <Pressable
      accessibilityLabel={accessibilityLabel}
      aria-current={isCurrent || undefined}
      onPress={() => onPress(pokemon)}
      className={classNames(styles.cell, className)}
      style={{ '--type': edge } as CSSProperties}
    >
      <CustomText className={styles.number}>#{pokemon.dexNumber}</CustomText>
      <CustomText numberOfLines={numberOfLines} className={styles.name}>
        {pokemon.name}
      </CustomText>
      <span className={styles.types} aria-hidden>
        <i style={{ background: edge }} />
        {second && <i style={{ background: second }} />}
      </span>
    </Pressable>
  );
});
