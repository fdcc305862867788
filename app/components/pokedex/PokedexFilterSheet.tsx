/*
 * Lets the user build a set of Pokédex filters as a draft and hands it over when it is applied.
 * The draft starts from the filters in the request; each chip or segment replaces part of it
 * through change, and the request's countFor is asked on every render how many species the draft
 * would leave. Reset puts the defaults into the draft without applying them. The latest request is
 * kept in state, so counting and applying still work once the request prop is gone.
 */
import { useState, type ComponentProps, type CSSProperties } from 'react';
import { useIsLoggedIn } from '@app/components/cards';
import { FilterChips, FilterSection, FilterSheetFrame } from '@app/components/filters';
import { Chip } from '@app/components/ui/Chip';
import type { HostedSheetProps } from '@app/components/ui/lazySheet';
import { SegmentedControl } from '@app/components/ui/Segments';
import { useTranslation } from '@app/lib/i18n';
import {
  DEFAULT_FILTERS,
  hasActiveFilters,
  hasAllRegions,
  POKEDEX_STATUSES,
  toggled,
  type PokedexFilters,
} from '@app/lib/pokedex/filter';
import { KNOWN_REGIONS } from '@app/lib/pokedex/species';
import {
  ALL_POKEMON_TYPES,
  GENERATION_LABELS,
  POKEMON_TYPE_COLORS,
  textOnType,
} from '@app/lib/pokedex/typeColors';
import type { PokedexFilterPayload } from '@app/lib/sheets/pokedexFilter';
import { withAlpha } from '@app/theme';
import styles from './PokedexFilterSheet.module.css';
import { generationName } from './generationName';

/**
 * Looked up with the words of POKEDEX_STATUSES, so a further status needs a colour here too. The
 * colour shows only on a selected chip; an unselected one keeps the chip's own look.
 */
const STATUS_COLORS = { legendary: '#F4A800', mythical: '#4B92DB', baby: '#F48FB1' } as const;

/**
 * Translates between the control's index and the mode in both directions, so the order has to
 * match that of the segments: index 0 is OR and index 1 is AND.
 */
const MODES = ['OR', 'AND'] as const;

/** Two types can be asked for together; no species has more. */
const MOST_TYPES_TOGETHER = 2;

/**
 * A selected chip is filled with the full colour, with a text colour picked to suit it; an
 * unselected one keeps the same colour at a quarter of its opacity, so a type stays recognisable
 * either way.
 */
const lookOf = (color: string, isOn: boolean): CSSProperties =>
  isOn
    ? { background: color, borderColor: 'var(--text)', color: textOnType(color) }
    : { background: withAlpha(color, 0.25), borderColor: 'transparent' };

/** Puts the filters together and shows how many species they would leave. Nothing reaches the screen before "Show". */
export default function PokedexFilterSheet({ request, onClose }: HostedSheetProps<PokedexFilterPayload>) {
  const { t } = useTranslation();
  // Decides whether the collection section is drawn, and is passed to hasActiveFilters along with
  // the draft.
  const isLoggedIn = useIsLoggedIn();

  // The request is gone before the sheet has slid away, and its screen may count anew while the sheet is open.
  const [held, setHeld] = useState(request);
  // The draft. The request's filters seed it at the first render only; later requests reach it
  // through the comparison below.
  const [filters, setFilters] = useState(request?.filters ?? DEFAULT_FILTERS);
  // Setting state while rendering makes React render again at once, before the children see the
  // old values. The condition is false on that second pass because held then equals request, which
  // keeps this from looping. A null request is skipped, so the last one stays held.
  if (request && request !== held) {
    // A new seq means another opening, so the draft starts over from that request's filters. With
    // the same seq only the held request is exchanged: a count over newer data comes in while the
    // choices made so far stay.
    if (request.seq !== held?.seq) setFilters(request.filters);
    setHeld(request);
  }

  // Merges into the filters of the current render, so two calls in one handler would not add up:
  // the second would undo the first. Fields that change together have to go into a single call.
  const change = (changes: Partial<PokedexFilters>) => setFilters({ ...filters, ...changes });
  // The lists hold what is selected, and toggled gives the next list after a tap. The "any" chip
  // for regional forms fills regions with every known one, or empties it if all are in already.
  // The collection status is a single value, and tapping the selected one sets it back to null.
  const { types, typeMode, generations, regions, status, collectionStatus } = filters;
  return (
    <FilterSheetFrame
      request={request}
      onClose={onClose}
      title={t('screens:pokedex.filterTitle')}
      resetLabel={t('screens:pokedex.reset')}
      isEmpty={!hasActiveFilters(filters, isLoggedIn)}
      count={held?.countFor(filters) ?? 0}
      onReset={() => setFilters(DEFAULT_FILTERS)}
      onApply={() => held?.onApply(filters)}
      testID="pokedex-filter-sheet"
    >
      <ChipSection
        title={t('screens:pokedex.sectionType')}
        accessory={
          <div className={styles.mode} inert={types.length < 2}>
            <SegmentedControl
              size="small"
              fill="var(--primary-fill)"
              onFill="var(--on-primary)"
              accessibilityLabel={t('screens:pokedex.sectionType')}
              segments={[
                {
                  key: 'OR',
                  label: t('screens:pokedex.any'),
                  accessibilityLabel: t('screens:pokedex.typeMatchAny'),
                },
                {
                  key: 'AND',
                  label: t('screens:pokedex.both'),
                  accessibilityLabel: t('screens:pokedex.typeMatchAll'),
                  disabled: types.length > MOST_TYPES_TOGETHER,
                },
              ]}
              selectedIndex={MODES.indexOf(typeMode)}
              onSelect={(index) => change({ typeMode: MODES[index] })}
            />
          </div>
        }
      >
        {ALL_POKEMON_TYPES.map((type) => (
          <Chip
            key={type}
            selected={types.includes(type)}
            style={lookOf(POKEMON_TYPE_COLORS[type], types.includes(type))}
            onPress={() => {
              // The next list is worked out first because the mode depends on its length. With two
              // types under AND, a third makes the length 3, which is above 2, so the mode falls
              // back to OR in the same update. Taking the third away again leaves it at OR.
              const next = toggled(types, type);
              change({ types: next, typeMode: next.length > MOST_TYPES_TOGETHER ? 'OR' : typeMode });
            }}
          >
            {type}
          </Chip>
        ))}
      </ChipSection>
      <ChipSection title={t('screens:pokedex.sectionGeneration')}>
        {Object.keys(GENERATION_LABELS)
          .map(Number)
          .map((generation) => (
            <Chip
              key={generation}
              selected={generations.includes(generation)}
              onPress={() => change({ generations: toggled(generations, generation) })}
            >
              {generationName(generation, t)}
            </Chip>
          ))}
      </ChipSection>
      <ChipSection title={t('screens:pokedex.sectionRegionalForms')}>
        <Chip
          selected={hasAllRegions(filters)}
          onPress={() => change({ regions: hasAllRegions(filters) ? [] : KNOWN_REGIONS })}
        >
          {t('screens:pokedex.any')}
        </Chip>
        {KNOWN_REGIONS.map((word) => (
          <Chip
            key={word}
            selected={regions.includes(word)}
            onPress={() => change({ regions: toggled(regions, word) })}
          >
            {word}
          </Chip>
        ))}
      </ChipSection>
      <ChipSection title={t('screens:pokedex.sectionStatus')}>
        {POKEDEX_STATUSES.map((word) => (
          <Chip
            key={word}
            selected={status.includes(word)}
            style={status.includes(word) ? lookOf(STATUS_COLORS[word], true) : undefined}
            onPress={() => change({ status: toggled(status, word) })}
          >
            {t(`screens:pokedex.${word}`)}
          </Chip>
        ))}
      </ChipSection>
      {isLoggedIn && (
        <ChipSection title={t('screens:pokedex.sectionCollection')}>
          {(['collected', 'notCollected'] as const).map((value) => (
            <Chip
              key={value}
              selected={collectionStatus === value}
              onPress={() => change({ collectionStatus: collectionStatus === value ? null : value })}
            >
              {t(`screens:pokedex.${value}`)}
            </Chip>
          ))}
        </ChipSection>
      )}
    </FilterSheetFrame>
  );
}

/**
 * Wraps a section's chips in the common chip layout and passes the title and accessory on. It may
 * stand below the component that uses it because it is read only at render time, after the module
 * has loaded.
 */
const ChipSection = ({ children, ...section }: ComponentProps<typeof FilterSection>) => (
  <FilterSection {...section}>
    <FilterChips>{children}</FilterChips>
  </FilterSection>
);
