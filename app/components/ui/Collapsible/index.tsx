/** Panels that fold away, and stay folded on the next card. */
import { useCallback, useState, useSyncExternalStore, type CSSProperties, type ReactNode } from 'react';
import { keyValueStore } from '@platform/keyValue';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { classNames } from '@app/utils/classNames';
import styles from './Collapsible.module.css';

/** The room at the end that the chevron needs. */
export const CHEVRON_CLEARANCE = 20;

interface CollapsibleProps {
  expanded: boolean;
  /** Room for touches just below the last controls, which takes none from what follows. */
  bottomSlop?: number;
  children: ReactNode;
}

export const Collapsible = ({ expanded, bottomSlop = 0, children }: CollapsibleProps) => (
  <div
    className={styles.panel}
    data-collapsed={!expanded || undefined}
    inert={!expanded}
    style={{ '--slop': `${bottomSlop}px` } as CSSProperties}
  >
    <div className={styles.window}>
      <div className={styles.body}>{children}</div>
    </div>
  </div>
);

/** For a panel that holds a lot: its content is only there while it is open, or on its way to being closed. */
export function LazyCollapsible({ expanded, children }: CollapsibleProps) {
  const [isThere, setThere] = useState(expanded);
  if (expanded && !isThere) setThere(true);
  return (
    <div onTransitionEnd={() => setThere(expanded)}>
      <Collapsible expanded={expanded}>{isThere && children}</Collapsible>
    </div>
  );
}

interface ChevronProps {
  expanded: boolean;
  onPress: () => void;
  /** The panel's title. */
  label: string;
}

/** In the upper corner of the card that it folds. */
export const CollapseChevron = ({ expanded, onPress, label }: ChevronProps) => (
  <Pressable accessibilityLabel={label} aria-expanded={expanded} onPress={onPress} className={styles.chevron}>
    <MaterialDesignIcons name={expanded ? 'chevron-up' : 'chevron-down'} size={22} />
  </Pressable>
);

/** Remembers one state for all panels of a kind, also after a restart. */
export function useCollapsedPref(key: string, defaultCollapsed = false): [boolean, () => void] {
  const read = useCallback(
    () => keyValueStore().getBoolean(key) ?? defaultCollapsed,
    [key, defaultCollapsed],
  );
  const watch = useCallback((changed: () => void) => keyValueStore().watch(key, changed), [key]);
  const collapsed = useSyncExternalStore(watch, read);
  const toggle = useCallback(() => keyValueStore().set(key, !read()), [key, read]);
  return [collapsed, toggle];
}

interface WeightStableTextProps {
  children: string;
  bold: boolean;
  className?: string;
}

/** As wide as its bold form at either weight, so that a row doesn't shift when another of its texts turns bold. */
export const WeightStableText = ({ children, bold, className }: WeightStableTextProps) => (
  <CustomText
    className={classNames(styles.stable, className)}
    data-bold={bold || undefined}
    data-text={children}
  >
    {children}
  </CustomText>
);
