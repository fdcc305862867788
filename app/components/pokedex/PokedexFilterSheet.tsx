import { useEffect, useRef, useState, type CSSProperties, type ReactNode } from 'react';
import { useIsLoggedIn } from '@app/components/cards';
import { BottomSheetCustom, SheetFooterButton, type BottomSheetHandle } from '@app/components/ui/BottomSheet';
import { Chip } from '@app/components/ui/Chip';
import type { HostedSheetProps } from '@app/components/ui/lazySheet';
import { SegmentedControl } from '@app/components/ui/Segments';
import { CustomText } from '@app/components/ui/Text';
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

const STATUS_COLORS = { legendary: '#F4A800', mythical: '#4B92DB', baby: '#F48FB1' } as const;

const MODES = ['OR', 'AND'] as const;

/** Two types can be asked for together; no species has more. */
const MOST_TYPES_TOGETHER = 2;

const lookOf = (color: string, isOn: boolean): CSSProperties =>
  isOn
    ? { background: color, borderColor: 'var(--text)', color: textOnType(color) }
    : { background: withAlpha(color, 0.25), borderColor: 'transparent' };

/** Puts the filters together and shows how many species they would leave. Nothing reaches the screen before "Show". */
export default function PokedexFilterSheet({ request, onClose }: HostedSheetProps<PokedexFilterPayload>) {
  const { t } = useTranslation();
  const sheet = useRef<BottomSheetHandle>(null);
  const isLoggedIn = useIsLoggedIn();

  // The request is gone before the sheet has slid away, and its screen may count anew while the sheet is open.
  const [held, setHeld] = useState(request);
  const [filters, setFilters] = useState(request?.filters ?? DEFAULT_FILTERS);
  if (request && request !== held) {
    if (request.seq !== held?.seq) setFilters(request.filters);
    setHeld(request);
  }
  const seq = request?.seq;
  useEffect(() => {
    if (seq !== undefined) sheet.current?.snapToIndex(0);
  }, [seq]);

  const change = (changes: Partial<PokedexFilters>) => setFilters({ ...filters, ...changes });
  const { types, typeMode, generations, regions, status, collectionStatus } = filters;
  const count = held?.countFor(filters) ?? 0;
  const isEmpty = !hasActiveFilters(filters, isLoggedIn);
  return (
    <BottomSheetCustom
      ref={sheet}
      index={request ? 0 : -1}
      onChange={(index) => index < 0 && onClose()}
      accessibilityLabel={t('screens:pokedex.filterTitle')}
      testID="pokedex-filter-sheet"
      footer={
        <>
          <SheetFooterButton
            label={t('screens:pokedex.reset')}
            labelColor={isEmpty ? 'var(--subtle-text)' : 'var(--primary-text)'}
            disabled={isEmpty}
            onPress={() => setFilters(DEFAULT_FILTERS)}
          />
          <SheetFooterButton
            label={t('components.filterCardsModal.show', { count })}
            accessibilityLabel={t('components.filterCardsModal.showA11y', { count })}
            color="var(--primary-fill)"
            labelColor="var(--on-primary)"
            onPress={() => {
              held?.onApply(filters);
              sheet.current?.close();
            }}
          />
        </>
      }
    >
      <div className={styles.content}>
        <CustomText as="h2" variant="title">
          {t('screens:pokedex.filterTitle')}
        </CustomText>
        <Section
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
                const next = toggled(types, type);
                change({ types: next, typeMode: next.length > MOST_TYPES_TOGETHER ? 'OR' : typeMode });
              }}
            >
              {type}
            </Chip>
          ))}
        </Section>
        <Section title={t('screens:pokedex.sectionGeneration')}>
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
        </Section>
        <Section title={t('screens:pokedex.sectionRegionalForms')}>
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
        </Section>
        <Section title={t('screens:pokedex.sectionStatus')}>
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
        </Section>
        {isLoggedIn && (
          <Section title={t('screens:pokedex.sectionCollection')}>
            {(['collected', 'notCollected'] as const).map((value) => (
              <Chip
                key={value}
                selected={collectionStatus === value}
                onPress={() => change({ collectionStatus: collectionStatus === value ? null : value })}
              >
                {t(`screens:pokedex.${value}`)}
              </Chip>
            ))}
          </Section>
        )}
      </div>
    </BottomSheetCustom>
  );
}

interface SectionProps {
  title: string;
  accessory?: ReactNode;
  children: ReactNode;
}

const Section = ({ title, accessory, children }: SectionProps) => (
  <section className={styles.section}>
    <div className={styles.sectionHeader}>
      <CustomText as="h3" numberOfLines={1} className={styles.label}>
        {title}
      </CustomText>
      {accessory}
    </div>
    <div className={styles.chips}>{children}</div>
  </section>
);
