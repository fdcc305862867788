/*
 * Fills an anchored menu with a title and one row for each option. The anchor, test id and class
 * go to AnchoredMenu unchanged, while the height limit and the scroll position are set here.
 * Choosing a row closes the menu and hands its value to the caller, who holds the choice.
 */
import { ListImage } from '@app/components/lists/ListImage';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { Pressable } from '@app/components/ui/Pressable';
import { AnchoredMenu, type AnchoredMenuProps } from '@app/components/ui/SelectMenu/AnchoredMenu';
import { CustomText } from '@app/components/ui/Text';
import type { ChipOption } from './ChipRow';
import styles from './controls.module.css';

interface Props<Value extends string> extends Pick<AnchoredMenuProps, 'anchor' | 'testID' | 'className'> {
  title: string;
  options: readonly ChipOption<Value>[];
  /**
   * Undefined checks no row, and the menu then isn't scrolled on opening.
   */
  value: Value | undefined;
  onSelect: (value: Value) => void;
}

/**
 * The part of the window's height that the menu may fill: at most 480 pixels of 800.
 */
const WINDOW_SHARE = 0.6;

/** A menu that says what is being chosen. It opens where the chosen row can be seen. */
export function FilterMenu<Value extends string>({ title, options, value, onSelect, ...menu }: Props<Value>) {
  // One option with an image, even an empty one, gives each row an image column, so that the
  // labels stay aligned.
  const hasImages = options.some(({ image }) => image !== undefined);
  return (
    <AnchoredMenu
      {...menu}
      minWidth={200}
      maxHeight={(windowHeight) => windowHeight * WINDOW_SHARE}
      onPlaced={(element) => {
        // Depends on the aria-checked attribute of the rows below. For a chosen row 48 pixels high
        // at 480, the menu scrolls to 480 - 96 = 384. For the first rows the result may be
        // negative, which the browser treats as 0.
        const chosen = element.querySelector<HTMLElement>('[aria-checked=true]');
        // Leaves room for the sticky title, and for one row above the chosen one.
        if (chosen) element.scrollTop = chosen.offsetTop - 2 * chosen.offsetHeight;
      }}
    >
      {(close) => (
        <>
          <CustomText as="h3" numberOfLines={1} className={styles.menuTitle}>
            {title}
          </CustomText>
          {options.map((option) => (
            <Pressable
              key={option.value}
              role="menuitemradio"
              aria-checked={option.value === value}
              tabIndex={-1}
              testID={menu.testID && `${menu.testID}-option-${option.value}`}
              className={styles.option}
              onPress={() => {
                // The menu is closed before the caller reacts to the choice. onSelect also runs
                // for the option that is already chosen, so it must accept an unchanged value.
                close();
                onSelect(option.value);
              }}
            >
              {hasImages && (
                <span className={styles.optionImage}>
                  {option.image !== undefined && <ListImage imageUrl={option.image} size={42} />}
                </span>
              )}
              <CustomText numberOfLines={1} className={styles.optionLabel}>
                {option.label}
              </CustomText>
              <span className={styles.mark}>
                {option.value === value && <MaterialDesignIcons name="check" size={20} />}
              </span>
            </Pressable>
          ))}
        </>
      )}
    </AnchoredMenu>
  );
}
