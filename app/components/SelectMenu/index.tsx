/*
 * Opens a menu of options hung on whatever `anchor` draws. The anchor asks for it through
 * `onOpen`; once the layer is in the DOM, a layout effect sizes, places and scrolls the menu and
 * moves the focus into it, before the browser paints. Picking a row closes the menu and then
 * reports the value; the selection itself stays with the owner, who passes it back as `value`.
 */
import { Fragment, useLayoutEffect, useRef, useState, type ReactNode } from 'react';
import { MaterialDesignIcons } from '@app/components/Icon';
import { Layer } from '@app/components/layer';
import { Pressable } from '@app/components/Pressable';
import { moveFocus } from '@app/components/roving';
import { CustomText } from '@app/components/Text';
import { useTranslation } from '@app/lib/i18n';
import { classNames } from '@app/utils/classNames';
import { listHeight, placeMenu, startOffset } from './geometry';
import styles from './SelectMenu.module.css';

export { fittedRows, SELECT_OPTION_HEIGHT } from './geometry';
export { SelectAnchor } from './SelectAnchor';

export interface SelectOption<Value extends string | number = string | number> {
  value: Value;
  label: string;
  /** Tells rows apart where two have the same value as text. */
  key?: string;
  /** A second text at the row's end, such as a price. */
  trailing?: string;
  dividerBefore?: boolean;
}

interface Props<Value extends string | number> {
  options: readonly SelectOption<Value>[];
  /** May match no option; then none is marked. */
  value: Value | null | undefined;
  /** Told of the picked row, also when it was the selected one. */
  onSelect: (value: Value) => void;
  /** Draws what the menu hangs on; `SelectAnchor` takes the menu's state as it is. */
  anchor: (menu: { expanded: boolean; onOpen: () => void }) => ReactNode;
  /** More rows scroll. A half at the end shows that there are more. */
  maxRows?: number;
  /**
   * Scrolls to the selected row by a computed offset on opening, instead of leaving that to the
   * focus.
   */
  openAtSelected?: boolean;
  optionMinWidth?: number;
  className?: string;
  testID?: string;
}

export function SelectMenu<Value extends string | number>({
  options,
  value,
  onSelect,
  anchor,
  maxRows = 5.5,
  openAtSelected = false,
  optionMinWidth = 160,
  className,
  testID,
}: Props<Value>) {
  const { t } = useTranslation();
  const [open, setOpen] = useState(false);
  const wrapper = useRef<HTMLDivElement>(null);
  const list = useRef<HTMLDivElement>(null);
  // Gives -1 where nothing matches. Of two rows with the same value the first is marked, even when
  // the second was picked.
  const selected = options.findIndex((option) => option.value === value);

  useLayoutEffect(() => {
    const menu = list.current;
    // Sizes are read from the menu's direct parent, so the layer has to render its children
    // straight into the element that bounds them.
    const layer = menu?.parentElement;
    const holder = wrapper.current?.firstElementChild;
    if (!open || !menu || !layer || !holder) return;
    // The height limit has to be set before the menu is measured, as `offsetHeight` depends on it.
    // The anchor is measured anew each time, since a resize can move it.
    const place = () => {
      const { clientWidth: width, clientHeight: height } = layer;
      menu.style.maxBlockSize = `${listHeight(options, maxRows, height)}px`;
      // Read from the computed style, so an inherited direction counts.
      const mirrored = getComputedStyle(menu).direction === 'rtl';
      const size = { width: menu.offsetWidth, height: menu.offsetHeight };
      const { top, left } = placeMenu(holder.getBoundingClientRect(), size, { width, height, mirrored });
      Object.assign(menu.style, { top: `${top}px`, left: `${left}px` });
    };
    place();
    // Needs the height that `place` has just set.
    if (openAtSelected) menu.scrollTop = startOffset(options, selected, menu.clientHeight);
    const rows = menu.querySelectorAll<HTMLElement>('[role=menuitemradio]');
    // With no match, -1 becomes 0 and the first row gets the focus, though it isn't marked.
    // Focusing could scroll by itself and undo the offset set above, hence `preventScroll`.
    rows[Math.max(0, selected)]?.focus({ preventScroll: openAtSelected });
    // Places the menu again when the layer changes size, until the menu closes or unmounts.
    const observer = new ResizeObserver(place);
    observer.observe(layer);
    return () => observer.disconnect();
    // Where it stands and begins is settled when it opens; what changes meanwhile scrolls.
    // eslint-disable-next-line react-hooks/exhaustive-deps
  }, [open]);

  return (
    <div ref={wrapper} className={classNames(styles.wrapper, className)}>
      {anchor({ expanded: open, onOpen: () => setOpen(true) })}
      <Layer
        visible={open}
        onDismiss={() => setOpen(false)}
        className={styles.layer}
        aria-label={t('buttons.close')}
      >
        <div
          ref={list}
          role="menu"
          className={styles.menu}
          style={{ minInlineSize: optionMinWidth }}
          onKeyDown={(event) => moveFocus(event, '[role=menuitemradio]')}
          data-testid={testID}
        >
          {options.map((option, index) => {
            // Falls back on the value as text, so 1 and '1' in one list need a `key`; test ids are
            // built from it too.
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
                  testID={testID && `${testID}-option-${key}`}
                  className={styles.option}
                  onPress={() => {
                    setOpen(false);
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
          })}
        </div>
      </Layer>
    </div>
  );
}
