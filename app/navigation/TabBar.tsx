/** The bar over the lower edge of the tabs. It slides by itself: no component renders when a list hides it. */
import { memo, useLayoutEffect, useRef, useState } from 'react';
import type { NavigationState, PartialState } from '@react-navigation/core';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { springValue } from '@app/components/ui/motion';
import { moveFocus } from '@app/components/ui/roving';
import { useHideComponent } from '@app/components/ui/scroll/HideComponentContext';
import { CustomText } from '@app/components/ui/Text';
import { focusedRoute, showsCamera } from './showsCamera';
import { TAB_BAR_SLIDE_SPRING } from './tabBarMetrics';
import styles from './TabBar.module.css';
import type { TabBarProps, TabOptions } from './toolkit/tabs';

/** Icons that have no filled variant: their lens is filled instead. */
const LENS_FILL_ICONS = new Set<string>(['magnify']);

/**
 * Nested navigators may carry a partial state, whose index can be absent; focusedRoute then falls
 * back to the route at 0.
 */
type AnyState = NavigationState | PartialState<NavigationState>;

/**
 * Follows the focused route down through nested states until one has no state of its own. With
 * SetsTab focused and its stack at Sets, then Card, the result is the key of Card. A tab that has
 * no nested state yet gives its own key, and an empty route list gives undefined.
 */
function focusedLeafKey(state: AnyState): string | undefined {
  const route = focusedRoute(state);
  return route?.state ? focusedLeafKey(route.state) : route?.key;
}

export const TabBar = memo(function TabBar({ state, options, navigation }: TabBarProps) {
  const hidden = useHideComponent();
  const bar = useRef<HTMLDivElement>(null);
  // 0 is fully shown and 1 fully hidden. The initializer runs on the first render only, so a bar
  // that mounts while hidden starts at 1 and has nowhere to slide.
  const [away] = useState(() => springValue(Number(hidden.value)));

  useLayoutEffect(() => {
    // The percentage refers to the bar's own height: a part of 0.5 moves it down by half of that,
    // and 1 by all of it.
    const stopDrawing = away.draw(bar.current!, (part) => ({ transform: `translateY(${part * 100}%)` }));
    const follow = () => void away.springTo(Number(hidden.value), TAB_BAR_SLIDE_SPRING);
    // Called once by hand because the flag may have changed between the render that read it and
    // this subscription.
    follow();
    const stopWatching = hidden.watch(follow);
    return () => {
      stopWatching();
      stopDrawing();
    };
  }, [away, hidden]);

  useLayoutEffect(() => {
    // An inert bar takes neither focus nor clicks, so its tabs can't be reached while the flag is
    // held.
    const follow = () => void (bar.current!.inert = hidden.isHeld.value);
    follow();
    return hidden.isHeld.watch(follow);
  }, [hidden]);

  // A layout effect runs before the effects of the new screen, which may hide the bar again.
  const leaf = focusedLeafKey(state);
  // Depends on the leaf's key, not on the whole state: a push, a pop or a change of tab brings the
  // bar back, while new params on the same screen leave it as it is.
  useLayoutEffect(() => hidden.set(false), [leaf, hidden]);

  const isOverCamera = showsCamera(state);
  return (
    <div
      ref={bar}
      role="tablist"
      data-double-tap="tabs"
      data-same-size=""
      className={styles.bar}
      data-scheme={isOverCamera ? 'dark' : undefined}
      data-camera={isOverCamera || undefined}
      onFocus={() => hidden.set(false)}
      onKeyDown={(event) => moveFocus(event, '[role=tab]')}
    >
      {state.routes.map((route, index) => (
        <TabBarButton
          key={route.key}
          {...options[route.key]!}
          isFocused={index === state.index}
          onPress={() => {
            // Emitted for the focused tab as well, so a screen can answer a second press on its
            // own tab. A listener that calls preventDefault stops the navigation below.
            const { defaultPrevented } = navigation.emit({
              type: 'tabPress',
              target: route.key,
              canPreventDefault: true,
            });
            if (index !== state.index && !defaultPrevented) navigation.navigate(route.name, route.params);
          }}
          onLongPress={() => navigation.emit({ type: 'tabLongPress', target: route.key })}
        />
      ))}
    </div>
  );
});

interface TabBarButtonProps extends TabOptions {
  isFocused: boolean;
  onPress: () => void;
  onLongPress: () => void;
}

function TabBarButton({
  icon,
  iconFocused = icon,
  label,
  badge,
  isFocused,
  onPress,
  onLongPress,
}: TabBarButtonProps) {
  // Without an iconFocused the default makes both names equal, so a single icon serves both
  // states, with the lens added only for names in LENS_FILL_ICONS. With two names both icons are
  // rendered, each under its own class.
  const hasTwin = iconFocused !== icon;
  return (
    <button
      type="button"
      role="tab"
      aria-selected={isFocused}
      aria-label={label}
      className={styles.tab}
      onClick={onPress}
      onContextMenu={onLongPress}
    >
      <span className={styles.accent} />
      <span className={styles.icons}>
        {!hasTwin && LENS_FILL_ICONS.has(icon) && <span className={styles.lens} />}
        <MaterialDesignIcons name={icon} className={hasTwin ? styles.restingIcon : undefined} />
        {hasTwin && <MaterialDesignIcons name={iconFocused} className={styles.focusedIcon} />}
        {badge !== undefined && <span className={styles.badge}>{badge}</span>}
      </span>
      <CustomText numberOfLines={1} minimumFontScale={0.8} className={styles.label}>
        {label}
      </CustomText>
    </button>
  );
}
