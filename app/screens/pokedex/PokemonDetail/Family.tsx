/*
 * Shows the relatives of a species as cells that can be pressed: its evolutions as a tree, and
 * either its base form or its regional forms. `Evolution` draws one species and calls itself for
 * each of its children, handing down `shown` and `onPress` unchanged, so that all levels mark the
 * same entry and report presses alike. Each block is left out when it has nothing to show.
 */
import { PokemonCell } from '@app/components/pokedex/PokemonCell';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { useTranslation } from '@app/lib/i18n';
import type { EvolutionNode } from '@app/lib/pokedex/evolutionTree';
import type { PokedexEntry } from '@app/lib/pokedex/species';
import { Block } from './Block';
import styles from './PokemonDetail.module.css';

interface NodeProps {
  /**
   * The recursion ends at a species without children, so the tree must not contain a cycle.
   */
  node: EvolutionNode;
  /**
   * The species whose page this is; its cell in the tree is marked as the current one by its `id`.
   */
  shown: PokedexEntry;
  onPress: (pokemon: PokedexEntry) => void;
}

/** A species with all that it evolves into. Several evolutions stand one below the other. */
function Evolution({ node: { entry, children }, shown, onPress }: NodeProps) {
  const { t } = useTranslation();
  return (
    <div className={styles.evolution}>
      <PokemonCell
        pokemon={entry}
        isCurrent={entry.id === shown.id}
        onPress={onPress}
        accessibilityLabel={t('screens:pokemonDetail.viewPokemonA11y', { name: entry.name })}
      />
      {children.length > 0 && (
        <>
          <MaterialDesignIcons name="arrow-right" size={16} />
          <div className={styles.branches}>
            {children.map((child) => (
              <Evolution key={child.entry.id} node={child} shown={shown} onPress={onPress} />
            ))}
          </div>
        </>
      )}
    </div>
  );
}

interface Props {
  /**
   * A tree with only a root means that the species has no evolutions, and it gets no block.
   */
  tree: EvolutionNode | undefined;
  shown: PokedexEntry;
  /** The species that a regional form belongs to. */
  base: PokedexEntry | undefined;
  /**
   * Not used when there is a `base`: a regional form then shows its base form alone.
   */
  forms: readonly PokedexEntry[];
  onPress: (pokemon: PokedexEntry) => void;
}

/** The Pokémon's evolutions and regional forms. */
export function Family({ tree, shown, base, forms, onPress }: Props) {
  const { t } = useTranslation();
  return (
    <>
      {tree && tree.children.length > 0 && (
        <Block title={t('screens:pokemonDetail.evolutionChain')}>
          <div className={styles.tree}>
            <Evolution node={tree} shown={shown} onPress={onPress} />
          </div>
        </Block>
      )}
      {(base || forms.length > 0) && (
        <Block title={t(base ? 'screens:pokemonDetail.baseForm' : 'screens:pokemonDetail.regionalVariants')}>
          <div className={styles.forms}>
            {(base ? [base] : forms).map((form) => (
              <PokemonCell key={form.id} pokemon={form} onPress={onPress} />
            ))}
          </div>
        </Block>
      )}
    </>
  );
}
