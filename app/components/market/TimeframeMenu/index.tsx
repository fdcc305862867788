import { memo } from 'react';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { Pressable } from '@app/components/ui/Pressable';
import { SelectMenu } from '@app/components/ui/SelectMenu';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { TIMEFRAMES } from '@app/lib/market/chart';
import styles from './TimeframeMenu.module.css';

/** The height of the placeholder in the chip's place. */
export const RANGE_CHIP_HEIGHT = 32;

interface Props<Code extends string> {
  /** May be none of the entries; then none is marked. */
  selected: Code;
  onSelect: (timeframe: Code) => void;
  timeframes?: readonly Code[];
  /** Further back than the data reaches. The selected one can be picked all the same. */
  disabledTimeframes?: readonly Code[];
  testID?: string;
  outlined?: boolean;
  /** Makes the menu only as wide as its widest entry. */
  fitMenuWidth?: boolean;
  /** The control is an item of another menu. */
  isMenuItem?: boolean;
}

function RangeMenu<Code extends string>({
  selected,
  onSelect,
  timeframes = TIMEFRAMES as unknown as readonly Code[],
  disabledTimeframes,
  testID = 'portfolio-range',
  outlined = true,
  fitMenuWidth = false,
  isMenuItem,
}: Props<Code>) {
  const { t } = useTranslation();
  const nameOf = (code: Code) => t(`components.priceHistory.timeframesA11y.${code}`);
  return (
    <SelectMenu
      options={timeframes.map((code) => ({
        value: code,
        label: nameOf(code),
        disabled: code !== selected && disabledTimeframes?.includes(code),
      }))}
      value={selected}
      onSelect={onSelect}
      maxRows={timeframes.length}
      optionMinWidth={fitMenuWidth ? 0 : 200}
      testID={testID}
      anchor={({ expanded, onOpen }) => (
        <Pressable
          role={isMenuItem ? 'menuitem' : undefined}
          testID={testID}
          accessibilityLabel={t('components.portfolioChart.rangeMenuA11y', { timeframe: nameOf(selected) })}
          aria-haspopup="menu"
          aria-expanded={expanded}
          onPress={onOpen}
          className={styles.chip}
          data-outlined={outlined || undefined}
        >
          <CustomText>{t(`components.priceHistory.timeframes.${selected}`)}</CustomText>
          <MaterialDesignIcons name="chevron-down" size={16} />
        </Pressable>
      )}
    />
  );
}

/** The stretch of time that a chart or a change is about, and the way to choose another. */
export const PortfolioRangeMenu = memo(RangeMenu) as typeof RangeMenu;
