/*
 * Draws the star that shows whether a card is on a watchlist and turns presses into watchlist
 * actions. Tap and long press both go through one gate, which needs a card id, reports engagement
 * and drops presses that follow too quickly. What passes goes to the star-tap functions, which
 * work on the store. The star's look comes from the hooks, so it changes when the stored data does
 * and not by the press itself.
 */
import { useContext, useRef } from 'react';
import { ResultsEngagedContext } from '@app/components/cards/CardList/ResultsEngagedContext';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { Pressable } from '@app/components/ui/Pressable';
import { useLongPress } from '@app/components/ui/Pressable/useLongPress';
import { useTranslation } from '@app/lib/i18n';
import { decideStarTap, STAR_TAP_GUARD_MS, type StarTap } from '@app/lib/lists/ordering';
import { useOfWatchlists, useWatchedBy } from '@app/lib/userData/hooks';
import { useIsLoggedIn } from '../useIsLoggedIn';
import { bounceIn } from './bounceIn';
import { WATCHED_COLOR } from './colors';
import { chooseWatchlists, tapStar } from './starTap';
import styles from './icons.module.css';

/**
 * Kinds of tap without an entry here are announced with the label for adding.
 */
const LABELS: Readonly<Partial<Record<StarTap['kind'], string>>> = {
  picker: 'components.watchlist.pickerTitle',
  remove: 'components.watchlist.removeA11y',
};

interface Props {
  cardId: string | undefined;
  size?: number;
}

/** Whether a card is watched. A tap watches it or no longer does; a long one chooses among the watchlists. */
export function WatchlistIcon({ cardId, size = 30 }: Props) {
  const { t } = useTranslation();
  const engage = useContext(ResultsEngagedContext);
  const isLoggedIn = useIsLoggedIn();
  const containing = useWatchedBy(cardId ?? '');
  // Only a forecast for the spoken label, made as if the data were loaded. The tap itself decides
  // again, with the real sync state.
  const next = useOfWatchlists(
    (watchlists) => decideStarTap({ isLoggedIn, watchlists, dataReady: true, containing }).kind,
  );
  const icon = useRef<SVGSVGElement>(null);
  const isWatched = containing.length > 0;
  // With this start the first press is infinitely late and passes. A start of 0 could refuse a
  // press made right after the page has loaded, when `performance.now()` is still small.
  const lastPress = useRef(-Infinity);

  /** Returns the card to watch, or undefined for the second press of an accidental double tap. */
  const accept = (): string | undefined => {
    if (cardId === undefined) return undefined;
    engage();
    const now = performance.now();
    // A refused press doesn't move the time, so the guard runs from the last accepted press and
    // repeated tapping can't prolong it. Long presses share it: a tap right after one is dropped.
    if (now - lastPress.current < STAR_TAP_GUARD_MS) return undefined;
    lastPress.current = now;
    return cardId;
  };
  const choose = () => {
    const itemId = accept();
    if (itemId !== undefined) chooseWatchlists(itemId);
  };
  const tap = () => {
    const itemId = accept();
    if (itemId !== undefined && tapStar(itemId)) bounceIn(icon.current);
  };

  return (
    <Pressable
      {...useLongPress(choose)}
      accessibilityLabel={t(LABELS[next] ?? 'components.watchlist.addA11y')}
      aria-description={t('components.watchlist.holdHint')}
      onPress={tap}
      className={styles.button}
    >
      <MaterialDesignIcons
        ref={icon}
        name={isWatched ? 'star' : 'star-outline'}
        size={size}
        color={isWatched ? WATCHED_COLOR : undefined}
      />
    </Pressable>
  );
}
