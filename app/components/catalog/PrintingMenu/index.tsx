/** Chooses one of a card's printings, for whatever stands beside it. */
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { Pressable, type PressableProps } from '@app/components/ui/Pressable';
import { SelectMenu } from '@app/components/ui/SelectMenu';
import { CustomText } from '@app/components/ui/Text';
import type { VariantCode } from '@app/lib/catalog/variantTypes';
import { useTranslation } from '@app/lib/i18n';
import type { PrintingChoice } from '@app/lib/prices/priceRows';
import styles from './PrintingMenu.module.css';

/**
 * Takes whatever Pressable takes except children, since the pill builds its content from label and
 * chevron.
 */
interface PillProps extends Omit<PressableProps, 'children'> {
  label: string;
  /** Something else than the usual is chosen. */
  emphasis?: boolean;
  chevron?: boolean;
}

/**
 * The remaining props are spread before className, so a className from the caller gives way to the
 * pill's own. A false emphasis becomes undefined, which leaves the attribute out instead of
 * writing "false" for the stylesheet to match.
 */
export const EbayPill = ({ label, emphasis, chevron, ...rest }: PillProps) => (
  <Pressable {...rest} className={styles.pill} data-emphasis={emphasis || undefined}>
    <CustomText numberOfLines={1}>{label}</CustomText>
    {chevron && <MaterialDesignIcons name="chevron-down" size={16} />}
  </Pressable>
);

interface MenuProps {
  choices: readonly PrintingChoice[];
  /**
   * May be null, or a code that isn't among the choices; the first choice is then named.
   */
  selected: VariantCode | null | undefined;
  onSelect: (code: VariantCode) => void;
  testID?: string;
  /** Says what the printing is for. */
  accessibilityLabel?: (printing: string) => string;
}

export function ConditionPrintingMenu({
  choices,
  selected,
  onSelect,
  testID = 'condition-printing',
  accessibilityLabel,
}: MenuProps) {
  const { t } = useTranslation();
  // With choices A and B, selected B shows B, while null or an unknown code shows A. This changes
  // just the label: onSelect isn't called, and the menu below still gets selected as it came.
  const shown = choices.find(({ code }) => code === selected) ?? choices[0];
  // Reached with an empty list, where there is no first choice to fall back on.
  if (!shown) return null;

  const { label } = shown;
  // The caller's wording wins; the general one is used where no function was given.
  const spoken =
    accessibilityLabel?.(label) ?? t('components.condition.prices.printingA11y', { printing: label });
  // A single printing leaves nothing to choose, so it is plain text without a menu. Its test id
  // gets "-label" added, which tells it from the pill.
  if (choices.length === 1)
    return (
      <CustomText
        numberOfLines={1}
        className={styles.only}
        role="img"
        aria-label={spoken}
        data-testid={`${testID}-label`}
      >
        {label}
      </CustomText>
    );

  return (
    <SelectMenu
      options={choices.map((choice) => ({ value: choice.code, label: choice.label }))}
      value={selected}
      onSelect={onSelect}
      className={styles.menu}
      testID={testID}
      anchor={({ expanded, onOpen }) => (
        <EbayPill
          chevron
          label={label}
          accessibilityLabel={spoken}
          aria-haspopup="menu"
          aria-expanded={expanded}
          onPress={onOpen}
          testID={testID}
        />
      )}
    />
  );
}
