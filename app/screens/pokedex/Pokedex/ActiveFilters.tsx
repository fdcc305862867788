/*
 * Turns the active filters into a row of chips that can be removed one by one. Each chip is built
 * together with the complete filters that remain once it is gone, so a press only has to pass that
 * object to `onChange`. The component keeps no state of its own.
 */
import { keyboard } from '@platform/keyboard';
import { generationName } from '@app/components/pokedex/generationName';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { Chip } from '@app/components/ui/Chip';
import { useTranslation, type Translate } from '@app/lib/i18n';
import { toggled, type PokedexFilters } from '@app/lib/pokedex/filter';
import styles from './Pokedex.module.css';

interface ActiveFilter {
  key: string;
  label: string;
  /**
   * The whole set of filters minus this one, not a change to be merged in.
   */
  without: PokedexFilters;
}

/**
 * The chips follow the order of the groups here, and the prefixes keep their keys apart between
 * groups. `toggled` is given a value that is in the list and so takes it out: with two types
 * active, the chip of one carries filters with only the other. A collection status gets a chip
 * only while the user is logged in, though the filters may still hold one.
 */
function activeFilters(filters: PokedexFilters, isLoggedIn: boolean, t: Translate): ActiveFilter[] {
  const { types, generations, regions, status, collectionStatus } = filters;
  return [
    ...types.map((type) => ({
      key: `type-${type}`,
      label: type,
      without: { ...filters, types: toggled(types, type) },
    })),
    ...generations.map((generation) => ({
      key: `gen-${generation}`,
      label: generationName(generation, t),
      without: { ...filters, generations: toggled(generations, generation) },
    })),
    ...regions.map((word) => ({
      key: `region-${word}`,
      label: word,
      without: { ...filters, regions: toggled(regions, word) },
    })),
    ...status.map((word) => ({
      key: `status-${word}`,
      label: t(`screens:pokedex.${word}`),
      without: { ...filters, status: toggled(status, word) },
    })),
    ...(isLoggedIn && collectionStatus
      ? [
          {
            key: `collection-${collectionStatus}`,
            label: t(`screens:pokedex.${collectionStatus}`),
            without: { ...filters, collectionStatus: null },
          },
        ]
      : []),
  ];
}

interface Props {
  filters: PokedexFilters;
  isLoggedIn: boolean;
  onChange: (filters: PokedexFilters) => void;
}

/** The active filters as chips, each with a button that removes it. */
export function ActiveFilters({ filters, isLoggedIn, onChange }: Props) {
  const { t } = useTranslation();
  const active = activeFilters(filters, isLoggedIn, t);
  // Goes by the chips, not the filters: a logged-out user whose sole filter is a collection status
  // gets no row.
  if (!active.length) return null;
  return (
    <div className={styles.active}>
      {active.map(({ key, label, without }) => (
        <Chip
          key={key}
          accessibilityLabel={t('screens:pokedex.removeFilterA11y', { label })}
          onPress={() => {
            keyboard.dismiss();
            onChange(without);
          }}
        >
          {label}
          <MaterialDesignIcons name="close" size={16} />
        </Chip>
      ))}
    </div>
  );
}
