import { Fragment } from 'react';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { AnchoredMenu, type AnchoredMenuProps } from './AnchoredMenu';
import { listHeight, startOffset } from './geometry';
import styles from './SelectMenu.module.css';

export { ActionMenu, type MenuAction } from './ActionMenu';
export { AnchoredMenu } from './AnchoredMenu';
export { fittedRows, SELECT_OPTION_HEIGHT } from './geometry';
export { SelectAnchor } from './SelectAnchor';

export interface SelectOption<Value extends string | number = string | number> {
  value: Value;
  label: string;
  /** Tells rows apart where two have the same value as text. */
  key?: string;
  /** Where the label reads badly aloud. */
  accessibilityLabel?: string;
  /** A second text at the row's end, such as a price. */
  trailing?: string;
  dividerBefore?: boolean;
  /** Shown, but can't be picked. */
  disabled?: boolean;
}

interface Props<Value extends string | number> extends Pick<
  AnchoredMenuProps,
  'className' | 'testID' | 'place'
> {
  options: readonly SelectOption<Value>[];
  /** May match no option; then none is marked. */
  value: Value | null | undefined;
  /** Told of the picked row, also when it was the selected one. */
  onSelect: (value: Value) => void;
  /** Draws what the menu hangs on; `SelectAnchor` takes the menu's state as it is. */
  anchor: AnchoredMenuProps['anchor'];
  /** The height in rows beyond which the menu scrolls. Half a row at the end shows that there are more. */
  maxRows?: number;
  openAtSelected?: boolean;
  optionMinWidth?: number;
}

export function SelectMenu<Value extends string | number>({
  options,
  value,
  onSelect,
  anchor,
  maxRows = 5.5,
  openAtSelected = false,
  optionMinWidth = 160,
  place,
  className,
  testID,
}: Props<Value>) {
  const selected = options.findIndex((option) => option.value === value);
  return (
    <AnchoredMenu
      anchor={anchor}
      minWidth={optionMinWidth}
      maxHeight={(windowHeight) => listHeight(options, maxRows, windowHeight)}
      onPlaced={
        openAtSelected
          ? (menu) => void (menu.scrollTop = startOffset(options, selected, menu.clientHeight))
          : undefined
      }
      place={place}
      className={className}
      testID={testID}
    >
      {(close) =>
        options.map((option, index) => {
          const key = option.key ?? String(option.value);
          return (
            <Fragment key={key}>
              {option.dividerBefore && (
                <div className={styles.divider} aria-hidden data-testid={testID && `${testID}-divider`} />
              )}
              <Pressable
                role="menuitemradio"
                aria-checked={index === selected}
                tabIndex={-1}
                disabled={option.disabled}
                accessibilityLabel={option.accessibilityLabel}
                testID={testID && `${testID}-option-${key}`}
                className={styles.option}
                onPress={() => {
                  close();
                  onSelect(option.value);
                }}
              >
                <CustomText numberOfLines={1} className={styles.label}>
                  {option.label}
                </CustomText>
                {option.trailing !== undefined && (
                  <CustomText tabular className={styles.trailing}>
                    {option.trailing}
                  </CustomText>
                )}
                <span className={styles.mark}>
                  {index === selected && <MaterialDesignIcons name="check" size={20} />}
                </span>
              </Pressable>
            </Fragment>
          );
        })
      }
    </AnchoredMenu>
  );
}
