/*
 * Draws a titled group of chips, one for each value, and cuts long groups down to the first few
 * with a button for the others. The parent owns the selection: a press goes up through onToggle,
 * and the new state comes back in selected. The one thing kept here is whether a section is open,
 * held twice: in component state for drawing, and in a set outside React that outlives the
 * component. FilterChip takes its colours from lookOfType and its symbol from RaritySymbol,
 * depending on look.
 */
import { memo, useState, type CSSProperties, type ReactNode } from 'react';
import { FilterChips, FilterSection } from '@app/components/filters';
import { CachedImage } from '@app/components/ui/CachedImage';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { ENERGY_TYPE_COLORS, isPicked, type Selection } from '@app/lib/cardFilter/selection';
import { getRarityData } from '@app/lib/catalog/rarity';
import { formatLocaleNumber, useTranslation } from '@app/lib/i18n';
import { textOnType } from '@app/lib/pokedex/typeColors';
import { withAlpha } from '@app/theme';
import type { Pair } from './facets';
import styles from './FilterSheet.module.css';

/** Longer lists show only the first chips and a button for the others. */
const MOST_CHIPS = 10;
/**
 * Smaller than MOST_CHIPS, so a closed section hides a few chips at once: 11 values show 8 and
 * hide 3, while 10 values show in full.
 */
const FIRST_CHIPS = 8;
const SYMBOL = 10;

/** The sections that the user has opened, for as long as the app runs. */
const expandedSections = new Set<string>();

interface Props {
  attribute: string;
  title: string;
  data: readonly Pair[];
  selected: Selection | undefined;
  onToggle: (attribute: string, value: string) => void;
  /**
   * Decides both whether a chip is drawn as on and whether it stays visible in a closed section,
   * so the two can't disagree.
   */
  isOn?: (value: string, selection: Selection | undefined) => boolean;
  /**
   * Changes the text alone; onToggle and isOn still get the raw value.
   */
  labelFor?: (value: string) => string;
  look?: 'plain' | 'rarity' | 'type';
  /** Always shows all its chips. */
  uncapped?: boolean;
  /** Beside the title. */
  headerAccessory?: ReactNode;
  /** The key under which an opened section is remembered. */
  memoryKey?: string;
}

/**
 * Because of memo, callers should pass data, callbacks and the accessory with a stable identity,
 * or each render of the parent redraws all the chips.
 */
export const ChipSection = memo(function ChipSection({
  attribute,
  title,
  data,
  selected,
  onToggle,
  isOn = (value, selection) => isPicked(selection, value),
  labelFor = (value) => value,
  look = 'plain',
  uncapped = false,
  headerAccessory,
  memoryKey = attribute,
}: Props) {
  const { t } = useTranslation();
  // The set is read once, on mounting. A later change of memoryKey would not reopen or close a
  // section that is already mounted.
  const [isExpanded, setExpanded] = useState(() => expandedSections.has(memoryKey));
  const isCapped = !uncapped && data.length > MOST_CHIPS;
  // Picked values past the eighth stay visible. With 12 values and the tenth one on, 9 chips show
  // and 3 are hidden. Switching that tenth chip off in a closed section hides it again.
  const shown =
    isCapped && !isExpanded
      ? data.filter(([value], place) => place < FIRST_CHIPS || isOn(value, selected))
      : data;
  // Can be 0 in a closed section when all later values are picked; the button is then left out, as
  // it would reveal nothing.
  const hidden = data.length - shown.length;

  // Writes to both places: the set doesn't cause a render, and the state is lost on unmounting.
  function flip() {
    if (isExpanded) expandedSections.delete(memoryKey);
    else expandedSections.add(memoryKey);
    setExpanded(!isExpanded);
  }

  return (
    <FilterSection title={title} accessory={headerAccessory}>
      <FilterChips>
        {shown.map(([value, count]) => (
          <FilterChip
            key={value}
            label={labelFor(value)}
            count={count}
            isOn={isOn(value, selected)}
            onPress={() => onToggle(attribute, value)}
            color={look === 'type' ? ENERGY_TYPE_COLORS[value] : undefined}
            symbol={look === 'rarity' ? <RaritySymbol name={value} /> : undefined}
          />
        ))}
        {isCapped && (hidden > 0 || isExpanded) && (
          <Pressable
            aria-expanded={isExpanded}
            accessibilityLabel={
              isExpanded
                ? t('components.filterCardsModal.lessA11y', { section: title })
                : t('components.filterCardsModal.moreA11y', { count: hidden, section: title })
            }
            onPress={flip}
            className={styles.more}
          >
            {isExpanded
              ? t('components.filterCardsModal.less')
              : t('components.filterCardsModal.more', { count: hidden })}
          </Pressable>
        )}
      </FilterChips>
    </FilterSection>
  );
});

interface ChipProps {
  label: string;
  count: number;
  isOn: boolean;
  onPress: () => void;
  /** The colour of an energy type. */
  color?: string;
  symbol?: ReactNode;
}

function FilterChip({ label, count, isOn, onPress, color, symbol }: ChipProps) {
  const { t } = useTranslation();
  return (
    <Pressable
      role="checkbox"
      aria-checked={isOn}
      accessibilityLabel={t('components.filterCardsModal.chipA11y', { label, count })}
      onPress={onPress}
      className={styles.chip}
      style={color ? lookOfType(color, isOn) : undefined}
    >
      {symbol}
      <CustomText numberOfLines={1}>
        <strong>{label}</strong> <span className={styles.count}>{formatLocaleNumber(count)}</span>
      </CustomText>
    </Pressable>
  );
}

/**
 * An energy type that is on gets its full colour, with a text colour worked out from it. One that
 * is off gets the same colour at a quarter of its strength, with the normal text colour.
 */
const lookOfType = (color: string, isOn: boolean): CSSProperties =>
  isOn
    ? { background: color, borderColor: 'var(--text)', color: textOnType(color) }
    : { background: withAlpha(color, 0.25), borderColor: 'transparent', color: 'var(--text)' };

function RaritySymbol({ name }: { name: string }) {
  // The scale applies to both sides, so a scale of 1.5 turns the 10 of SYMBOL into an image of 15
  // by 15.
  const { image, imageScale } = getRarityData(name);
  return (
    <span className={styles.symbol}>
      <CachedImage uri={image} width={SYMBOL * imageScale} height={SYMBOL * imageScale} />
    </span>
  );
}
