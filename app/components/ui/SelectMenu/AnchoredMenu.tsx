import { useLayoutEffect, useRef, useState, type ReactNode } from 'react';
import { Layer } from '@app/components/ui/layer';
import { moveFocus } from '@app/components/ui/roving';
import { classNames } from '@app/utils/classNames';
import { placeMenu } from './geometry';
import styles from './SelectMenu.module.css';

export interface AnchoredMenuProps {
  /** Draws what the menu hangs on. */
  anchor: (menu: { expanded: boolean; onOpen: () => void }) => ReactNode;
  /** Rows of the role `menuitem` or `menuitemradio`. */
  children: (close: () => void) => ReactNode;
  minWidth?: number;
  /** The greatest height, in CSS pixels. Rows beyond it are reached by scrolling. */
  maxHeight?: (windowHeight: number) => number;
  /** The styles that give the menu its size and place, where it has a rule of its own. */
  place?: (
    anchor: DOMRect,
    room: { width: number; height: number; mirrored: boolean },
  ) => Partial<CSSStyleDeclaration>;
  /** Called once the menu has its size and place. */
  onPlaced?: (menu: HTMLElement) => void;
  className?: string;
  testID?: string;
}

/** A menu beneath the control that opens it. The arrow keys go from row to row, and it begins at the chosen one. */
export function AnchoredMenu({
  anchor,
  children,
  minWidth = 160,
  maxHeight,
  place: placeByRule,
  onPlaced,
  className,
  testID,
}: AnchoredMenuProps) {
  const [open, setOpen] = useState(false);
  const wrapper = useRef<HTMLDivElement>(null);
  const list = useRef<HTMLDivElement>(null);
  const close = () => setOpen(false);

  useLayoutEffect(() => {
    const menu = list.current;
    const layer = menu?.parentElement;
    const holder = wrapper.current?.firstElementChild;
    if (!open || !menu || !layer || !holder) return;
    const place = () => {
      const { clientWidth: width, clientHeight: height } = layer;
      const mirrored = getComputedStyle(menu).direction === 'rtl';
      const frame = holder.getBoundingClientRect();
      if (placeByRule) {
        Object.assign(menu.style, placeByRule(frame, { width, height, mirrored }));
        return;
      }
      menu.style.maxBlockSize = `${maxHeight?.(height) ?? height - 16}px`;
      const size = { width: menu.offsetWidth, height: menu.offsetHeight };
      const { top, left } = placeMenu(frame, size, { width, height, mirrored });
      Object.assign(menu.style, { top: `${top}px`, left: `${left}px` });
    };
    // Readers hear what is chosen here, in the words of the control that opened it.
    layer.ariaLabel = holder.ariaLabel ?? holder.textContent;
    place();
    onPlaced?.(menu);
    const rows = [...menu.querySelectorAll<HTMLElement>('[role^=menuitem]')];
    const chosen =
      rows.find((row) => row.ariaChecked === 'true') ?? rows.find((row) => row.matches(':enabled'));
    chosen?.focus({ preventScroll: onPlaced !== undefined });
    const observer = new ResizeObserver(place);
    observer.observe(layer);
    return () => observer.disconnect();
    // Where it stands and begins is settled when it opens; what changes meanwhile scrolls.
    // eslint-disable-next-line react-hooks/exhaustive-deps
  }, [open]);

  return (
    <div ref={wrapper} className={classNames(styles.wrapper, className)}>
      {anchor({ expanded: open, onOpen: () => setOpen(true) })}
      <Layer visible={open} onDismiss={close} className={styles.layer}>
        <div
          ref={list}
          role="menu"
          className={styles.menu}
          style={{ minInlineSize: minWidth }}
          onKeyDown={(event) => {
            // The focus is back at the control by the time that the browser moves it on.
            if (event.key === 'Tab') close();
            else moveFocus(event, '[role^=menuitem]');
          }}
          data-testid={testID}
        >
          {children(close)}
        </div>
      </Layer>
    </div>
  );
}
