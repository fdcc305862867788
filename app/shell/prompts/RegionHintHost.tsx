/*
 * Waits until the list of sets is in front and free of other prompts, measures the region button
 * and draws a ring and a bubble around the place found. The measured place is the state that
 * decides everything: while it is undefined nothing is drawn, announced or bound to the back
 * action. Pressing the bubble or going back marks the hint as seen.
 */
import { useEffect, useRef, useState, type CSSProperties } from 'react';
import { announce } from '@platform/announce';
import { safeArea } from '@platform/safeArea';
import { windowSize } from '@platform/windowSize';
import { useBack } from '@app/components/ui/layer';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import {
  markRegionHintSeen,
  useRegionHintAnchor,
  useRegionHintDue,
  type AnchorRectangle,
} from '@app/lib/onboarding/regionHint';
import { useAppState } from '@app/store/useAppState';
import styles from './prompts.module.css';
import { regionHintLayout } from './regionHintLayout';
import { useFrontScreen } from './useFrontScreen';
import { usePresenterBlocked } from './usePresenterBlocked';

/**
 * The button is measured only after this pause; leaving the list earlier cancels it.
 */
const SHOW_DELAY_MS = 700;

/**
 * While no hint is due, the inner component isn't mounted and none of its subscriptions exist.
 */
export const RegionHintHost = () => useRegionHintDue() && <DueRegionHint />;

/**
 * Points once at the button that changes the cards' region, while the list of sets is in front and no other prompt is
 * open.
 */
function DueRegionHint() {
  const anchor = useRegionHintAnchor();
  const isBlocked = usePresenterBlocked();
  const isAnnouncing = useAppState(({ tempReducer }) => tempReducer.announcementVisible);
  const front = useFrontScreen();
  // The shorter path occurs while the tab's own navigator has no state yet.
  const isFree = !isBlocked && !isAnnouncing && ['Tabs/SetsTab', 'Tabs/SetsTab/Sets'].includes(front);
  const [place, setPlace] = useState<AnchorRectangle>();
  const [turns, setTurns] = useState(0);
  // The count has no meaning of its own. A new value makes the effect below measure again after
  // the window has changed.
  useEffect(() => windowSize.watch(() => setTurns((known) => known + 1)), []);
  useEffect(() => {
    if (!isFree || !anchor) return;
    let isOver = false;
    // Clearing the timer can't stop a measurement that has already begun, so a late answer is
    // ignored through isOver. An empty rectangle, such as 0 by 40, is ignored too.
    const take = (rectangle: AnchorRectangle | null) => {
      if (!isOver && rectangle && rectangle.width > 0 && rectangle.height > 0) setPlace(rectangle);
    };
    // The anchor is itself the measuring function; the timer calls it with take as its callback.
    const timer = setTimeout(anchor, SHOW_DELAY_MS, take);
    return () => {
      isOver = true;
      clearTimeout(timer);
      setPlace(undefined);
    };
  }, [isFree, anchor, turns]);
  const { t } = useTranslation();
  const text = t('components.regionSelector.hint');
  const isShown = place !== undefined;
  // The hint can vanish and return, for instance when the window turns, but it is spoken only once
  // per mount.
  const isSaid = useRef(false);
  useEffect(() => {
    if (!isShown || isSaid.current) return;
    isSaid.current = true;
    announce(text);
  }, [isShown, text]);
  useBack(isShown, markRegionHintSeen);
  return place && <RegionHintOverlay place={place} text={text} />;
}

function RegionHintOverlay({ place, text }: { place: AnchorRectangle; text: string }) {
  const { t } = useTranslation();
  // Read without subscribing: a new window size makes the parent drop the place and measure anew,
  // which draws this again.
  const { ring, bubble, arrowCenter } = regionHintLayout(place, windowSize.current.width, safeArea.insets);
  const ringStyle = { left: ring.left, top: ring.top, width: ring.size, height: ring.size };
  return (
    <div className={styles.hint}>
      <div className={styles.pulse} style={ringStyle} />
      <div className={styles.ring} style={ringStyle} />
      <button
        type="button"
        className={styles.bubble}
        style={{ ...bubble, '--arrow': `${arrowCenter}px` } as CSSProperties}
        onClick={markRegionHintSeen}
      >
        <CustomText>{text}</CustomText>
        <strong>{t('components.regionSelector.hintGotIt')}</strong>
      </button>
    </div>
  );
}
