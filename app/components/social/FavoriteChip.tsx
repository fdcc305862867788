/*
 * Looks a species up and draws its name beside a heart, on a badge filled with the colour of its
 * primary type. The chip is either a pressable that opens the detail screen or a span that reads
 * as a single image. Both forms get the same look, label and content, so they differ only in what
 * they respond to.
 */
import type { ReactNode } from 'react';
import { useNavigation } from '@react-navigation/core';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { getPokedexById, type DexId } from '@app/lib/pokedex/species';
import { colorOfType, textOnType } from '@app/lib/pokedex/typeColors';
import styles from './badges.module.css';

interface Props {
  /** A species without its regional forms can be named by its number. */
  pokemonId: DexId | number;
  /** A tap opens the species. */
  pressable?: boolean;
}

/** Somebody's favourite Pokémon, in the colour of its type. Draws nothing for one that there isn't. */
export function FavoriteChip({ pokemonId, pressable = false }: Props) {
  const { t } = useTranslation();
  // The lookup takes string keys, so the number 25 is sought as "25".
  const entry = getPokedexById().get(String(pokemonId));
  if (!entry) return null;
  // The grey also goes into textOnType below, so the text colour is chosen to match the fallback
  // too.
  const color = colorOfType(entry.typePrimary) ?? '#888888';
  const look = {
    className: styles.badge,
    style: { borderColor: color, background: color, color: textOnType(color) },
  };
  const label = t('screens:profile.favoritePokemonA11y', { name: entry.name });
  const content = (
    <>
      <MaterialDesignIcons name="heart" size={12} />
      <CustomText numberOfLines={1}>{entry.name}</CustomText>
    </>
  );
  // The id comes from the entry found, since the prop may be a plain number and the detail screen
  // is given a DexId.
  return pressable ? (
    <PressableFavoriteChip {...look} pokemonId={entry.id} label={label}>
      {content}
    </PressableFavoriteChip>
  ) : (
    <span {...look} role="img" aria-label={label}>
      {content}
    </span>
  );
}

interface PressableProps {
  pokemonId: DexId;
  label: string;
  className: string | undefined;
  style: object;
  children: ReactNode;
}

/**
 * The navigation hook lives here so that a chip which can't be tapped needs no navigator around
 * it.
 */
function PressableFavoriteChip({ pokemonId, label, ...rest }: PressableProps) {
  const navigation = useNavigation();
  return (
    <Pressable
      {...rest}
      accessibilityLabel={label}
      onPress={() => navigation.navigate('PokemonDetail', { pokemonId })}
    />
  );
}
