import { WeightStableText } from '@app/components/ui/Collapsible';
import { Pressable } from '@app/components/ui/Pressable';
import { useTranslation } from '@app/lib/i18n';
import type { VariantCode } from '@app/lib/catalog/variantTypes';
import type { PrintingChoice } from '@app/lib/prices/priceRows';
import styles from './PrintingChips.module.css';

interface Props {
  choices: readonly PrintingChoice[];
  selected: VariantCode | undefined;
  onSelect: (code: VariantCode) => void;
  /** Where the printing's name alone doesn't say what the chip is for. */
  spokenLabel?: (printing: string) => string;
  /** The chips wrap onto further lines instead of scrolling sideways. */
  wraps?: boolean;
}

/** The printings of a card, of which a panel shows one. */
export function PrintingChips({ choices, selected, onSelect, spokenLabel, wraps }: Props) {
  const { t } = useTranslation();
  return (
    <div
      role="group"
      aria-label={t('components.collectionEntry.variant')}
      className={styles.chips}
      data-wraps={wraps || undefined}
    >
      {choices.map(({ code, label }) => (
        <Pressable
          key={code}
          aria-pressed={code === selected}
          accessibilityLabel={spokenLabel?.(label) ?? label}
          onPress={() => onSelect(code)}
          className={styles.chip}
        >
          <WeightStableText bold={code === selected}>{label}</WeightStableText>
        </Pressable>
      ))}
    </div>
  );
}
