/*
 * Renders one generation as a pressable header with its progress, above a collapsible grid of its
 * species. The parent decides through `isExpanded` whether it is open, and a press only reports
 * the generation through `onToggle`. The header's counts come from the props and not from the
 * cells, so they are there while it is closed too. Memoization helps only as long as the parent
 * passes the same list, set and callbacks from one render to the next.
 */
import { memo, useMemo, useRef } from 'react';
import { PokemonCell } from '@app/components/pokedex/PokemonCell';
import { regionOfGeneration, romanOf } from '@app/components/pokedex/generationName';
import { LazyCollapsible } from '@app/components/ui/Collapsible';
import { holdInPlace } from '@app/components/ui/Collapsible/holdInPlace';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { ProgressBar } from '@app/components/ui/placeholders';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import type { PokedexEntry } from '@app/lib/pokedex/species';
import styles from './Pokedex.module.css';

const SETTLE_MS = 400;

interface Props {
  generationId: number;
  /**
   * The header shows the numbers of the first and last entries as a range, so the list has to be
   * in the order of those numbers.
   */
  pokemon: readonly PokedexEntry[];
  isExpanded: boolean;
  onToggle: (generation: number) => void;
  onPressPokemon: (pokemon: PokedexEntry) => void;
  /** By national number. */
  collectedDexNumbers: ReadonlySet<number>;
}

/** A generation with how much of it the user has. Its species are only there while it is open, since there are many. */
export const GenerationAccordion = memo(function GenerationAccordion({
  generationId,
  pokemon,
  isExpanded,
  onToggle,
  onPressPokemon,
  collectedDexNumbers,
}: Props) {
  const { t } = useTranslation();
  const header = useRef<HTMLButtonElement>(null);
  // Counts entries, as `total` does, so it can't exceed the total even if two entries share a
  // `speciesId`. With 30 of 120 entries in the set, the header shows 30/120 and the bar stands at
  // 0.25.
  const collected = useMemo(
    () => pokemon.filter(({ speciesId }) => collectedDexNumbers.has(speciesId)).length,
    [pokemon, collectedDexNumbers],
  );
  // May be 0, in which case the bar gets 0 instead of the result of a division by zero.
  const total = pokemon.length;
  const roman = romanOf(generationId);
  // A generation without a region is named by its Roman numeral instead.
  const region = regionOfGeneration(generationId) ?? t('screens:pokedex.genPrefix', { roman });
  return (
    <section>
      <Pressable
        ref={header}
        aria-expanded={isExpanded}
        accessibilityLabel={t('screens:pokedex.generationA11y', { roman, region, collected, total })}
        onPress={() => {
          // Has to come before the toggle, while the header still stands where the user pressed
          // it. The ref is set by then, since only a rendered header can be pressed.
          holdInPlace(header.current!);
          onToggle(generationId);
        }}
        className={styles.generation}
      >
        <span className={styles.badge}>{roman}</span>
        <span className={styles.names}>
          <CustomText numberOfLines={1} className={styles.region}>
            {region}
          </CustomText>
          <CustomText numberOfLines={1} variant="bodySmall">
            {t('screens:pokedex.pokemonCount', { count: total })}
          </CustomText>
          <CustomText numberOfLines={1} variant="bodySmall" className={styles.subtle}>
            #{pokemon[0]?.dexNumber} – #{pokemon.at(-1)?.dexNumber}
          </CustomText>
        </span>
        <span className={styles.progress}>
          <CustomText>
            {collected}/{total}
          </CustomText>
          <ProgressBar progress={total ? collected / total : 0} delay={SETTLE_MS} />
        </span>
        <MaterialDesignIcons name="chevron-down" size={22} className={styles.chevron} />
      </Pressable>
      <LazyCollapsible expanded={isExpanded}>
        <div className={styles.cells}>
          {pokemon.map((entry) => (
            <PokemonCell key={entry.id} pokemon={entry} onPress={onPressPokemon} numberOfLines={1} />
          ))}
        </div>
      </LazyCollapsible>
    </section>
  );
});
