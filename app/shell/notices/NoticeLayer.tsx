import { useEffect, useLayoutEffect, useState, useSyncExternalStore } from 'react';
import { createPortal } from 'react-dom';
import { keyboard } from '@platform/keyboard';
import { safeArea } from '@platform/safeArea';
import { createTopLayer } from '@platform/topLayer';
import { windowSize } from '@platform/windowSize';
import { springValue } from '@app/components/ui/motion';
import { useTranslation } from '@app/lib/i18n';
import { findKeptButtons, watchKeptButtons } from '@app/lib/notices/clearance';
import { TAB_BAR_SLIDE_SPRING } from '@app/navigation/tabBarMetrics';
import { ForceDark } from '@app/theme';
import { FloatingPill } from './FloatingPill';
import { getPill, startPill, subscribePill, wordsOf, type Pill } from './pill';
import {
  clearOf,
  getRootFocus,
  PILL_HEIGHT,
  pillBaseOffset,
  pillBottom,
  startRootFocusTracking,
  subscribeRootFocus,
  tabBarHidden,
} from './placement';
import { TextNoticeContent } from './TextNoticeContent';
import { WatchlistNoticeContent } from './WatchlistNoticeContent';

/** Shows notices (toasts) over everything but the lock. */
export function NoticeLayer() {
  useEffect(startRootFocusTracking, []);
  useEffect(startPill, []);
  const pill = useSyncExternalStore(subscribePill, getPill);
  return (pill.notice || pill.background) && <NoticeHost pill={pill} />;
}

/** The distance from the window's lower edge, as a value that moves along with the tab bar. */
function usePillBottom() {
  const [bottom] = useState(() => springValue(findBottom()));
  useLayoutEffect(() => {
    const follow = () => void bottom.springTo(findBottom(), TAB_BAR_SLIDE_SPRING);
    // Catches up with changes between the first drawing and this effect.
    bottom.set(findBottom());
    const stops = [
      subscribeRootFocus,
      tabBarHidden.watch,
      watchKeptButtons,
      safeArea.watch,
      keyboard.watch,
    ].map((watch) => watch(follow));
    return () => stops.forEach((stop) => stop());
  }, [bottom]);
  return bottom;
}

function findBottom(): number {
  const { tabsFocused } = getRootFocus();
  const { top, bottom } = safeArea.insets;
  const base = pillBaseOffset(tabsFocused, tabBarHidden.value, bottom);
  const highest = windowSize.current.height - top - PILL_HEIGHT;
  return Math.min(clearOf(findKeptButtons(), pillBottom(base, keyboard.height)), highest);
}

function NoticeHost({ pill: { notice, background, isVisible } }: { pill: Pill }) {
  // Draws the notice anew when the language changes.
  useTranslation();
  const [layer] = useState(createTopLayer);
  useEffect(() => layer.remove, [layer]);
  // Puts the notice right behind the focused element in the tab order: its buttons are about what was pressed last, and
  // would be gone before anybody had tabbed to the end of the page.
  const id = notice?.type === 'watchlist' ? notice.id : undefined;
  useLayoutEffect(() => {
    if (id !== undefined) layer.followFocus();
  }, [layer, id]);
  const isOverCamera = useSyncExternalStore(subscribeRootFocus, () => getRootFocus().scannerFocused);
  return createPortal(
    <ForceDark when={isOverCamera}>
      <FloatingPill
        isVisible={isVisible}
        bottom={usePillBottom()}
        isInteractive={notice?.type === 'watchlist'}
      >
        {notice?.type === 'watchlist' && <WatchlistNoticeContent notice={notice} />}
        {notice?.type === 'text' && <TextNoticeContent kind={notice.kind} text={wordsOf(notice.message)} />}
        {background && <TextNoticeContent kind="background" text={wordsOf(background)} />}
      </FloatingPill>
    </ForceDark>,
    layer.element,
  );
}
