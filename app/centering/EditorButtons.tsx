/*
 * Offers what can be done with the card at hand: throw it away, scan a side again, add a side that
 * is lacking, or finish. Whether the review has an opened result decides between deleting and
 * discarding, and between being done and saving. The controller does the scans and the save, while
 * the rest is handed to the parent. During a longer save the buttons are disabled or show that
 * they are loading.
 */
import { useEffect, useState } from 'react';
import { Button } from '@app/components/ui/Button';
import type { GlyphName } from '@app/components/ui/Icon';
import { useTranslation } from '@app/lib/i18n';
import { keepNoticesAbove } from '@app/lib/notices/clearance';
import styles from './CenteringTool.module.css';
import type { ReviewController } from './review/controller';
import { isNew } from './review/face';
import type { Review } from './review/state';

interface Props {
  controller: ReviewController;
  review: Review;
  onDelete: () => void;
  onDiscard: () => void;
  onDone: () => void;
}

const BUSY_AFTER_MS = 180;

/** Most saves are over before a sign of them would do any good. */
function useBusy(isSaving: boolean): boolean {
  const [isBusy, setBusy] = useState(false);
  useEffect(() => {
    if (!isSaving) return;
    const timer = setTimeout(setBusy, BUSY_AFTER_MS, true);
    // Runs when saving ends or the buttons go away. A save of 100 ms clears the timer before it
    // fires, so nothing flickers.
    return () => {
      clearTimeout(timer);
      setBusy(false);
    };
  }, [isSaving]);
  return isBusy;
}

/** The buttons for the card under review. */
export function EditorButtons({ controller, review, onDelete, onDiscard, onDone }: Props) {
  const { t } = useTranslation();
  const { front, back, open, selected } = review;
  const isBusy = useBusy(review.isSaving);
  const hasBoth = front !== null && back !== null;
  // In an opened result only a newly scanned back can be scanned again. A new card needs both
  // sides for it; with just a front, scanning the back is offered instead.
  const canRescan = open ? isNew(back) && selected === 'back' : hasBoth;
  const rescan = !hasBoth ? 'rescan' : selected === 'back' ? 'rescanBack' : 'rescanFront';
  const button = (name: string, icon: GlyphName, onPress: () => void) => (
    <Button
      compact
      icon={icon}
      disabled={isBusy}
      className={styles.button}
      textColor="#fff"
      onPress={onPress}
    >
      {t(`screens:centering.${name}`)}
    </Button>
  );
  return (
    <div ref={keepNoticesAbove} className={styles.buttons}>
      {open
        ? button('deleteCard', 'trash-can-outline', onDelete)
        : button(hasBoth ? 'discardCard' : 'discard', 'trash-can-outline', onDiscard)}
      {canRescan && button(rescan, 'refresh', () => controller.rescan(selected))}
      {!back && button('scanBack', 'flip-horizontal', () => controller.scan(1))}
      {!front && !open && button('scanFront', 'flip-horizontal', () => controller.scan(0))}
      <Button
        compact
        mode="contained"
        icon={open ? 'check' : 'content-save-outline'}
        loading={isBusy}
        onPress={() => (open ? onDone() : void controller.save())}
      >
        {t(open ? 'screens:centering.done' : 'screens:centering.save')}
      </Button>
    </div>
  );
}
