import { useLayoutEffect, useRef } from 'react';
import { Button } from '@app/components/ui/Button';
import type { GlyphName } from '@app/components/ui/Icon';
import { useTranslation } from '@app/lib/i18n';
import { keepNoticesAbove } from '@app/lib/notices/clearance';
import styles from './CenteringTool.module.css';
import { isNew, type Review, type ReviewDesk } from './review';

interface Props {
  desk: ReviewDesk;
  review: Review;
  onDelete: () => void;
  onDiscard: () => void;
  onDone: () => void;
}

/** What can be done with the card under review. */
export function EditorButtons({ desk, review, onDelete, onDiscard, onDone }: Props) {
  const { t } = useTranslation();
  const { front, back, open, selected, isSaving } = review;
  const row = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => keepNoticesAbove(row.current!), []);
  const hasBoth = front !== null && back !== null;
  const canRescan = open ? isNew(back) && selected === 'back' : hasBoth;
  const rescan = !hasBoth ? 'rescan' : selected === 'back' ? 'rescanBack' : 'rescanFront';
  const button = (name: string, icon: GlyphName, onPress: () => void) => (
    <Button
      compact
      icon={icon}
      disabled={isSaving}
      className={styles.button}
      textColor="#fff"
      onPress={onPress}
    >
      {t(`screens:centering.${name}`)}
    </Button>
  );
  return (
    <div ref={row} className={styles.buttons}>
      {open
        ? button('deleteCard', 'trash-can-outline', onDelete)
        : button(hasBoth ? 'discardCard' : 'discard', 'trash-can-outline', onDiscard)}
      {canRescan && button(rescan, 'refresh', () => desk.rescan(selected))}
      {!back && button('scanBack', 'flip-horizontal', () => desk.scan(1))}
      {!front && !open && button('scanFront', 'flip-horizontal', () => desk.scan(0))}
      <Button
        compact
        mode="contained"
        icon={open ? 'check' : 'content-save-outline'}
        loading={isSaving}
        onPress={() => (open ? onDone() : void desk.save())}
      >
        {t(open ? 'screens:centering.done' : 'screens:centering.save')}
      </Button>
    </div>
  );
}
