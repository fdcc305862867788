import { useEffect, useEffectEvent, useRef } from 'react';
import { useCameraHostContext } from '@app/components/camera/CameraHostContext';
import { CachedImage } from '@app/components/ui/CachedImage';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { Pressable } from '@app/components/ui/Pressable';
import { useLongPress } from '@app/components/ui/Pressable/useLongPress';
import { IconButton } from '@app/components/ui/IconButton';
import { CustomText } from '@app/components/ui/Text';
import { useAnyValuesVersion, usePeekItem } from '@app/lib/catalog/hooks';
import { imageUrl } from '@app/lib/catalog/images';
import { useTranslation } from '@app/lib/i18n';
import { getScanRowValueConvertedWithSymbol, useScanListActions } from '@app/lib/scanList';
import { scanRowQuantity, type ScanRow } from '@app/lib/scanList/scanRow';
import { useWhenChanged } from '@app/utils/hiddenScreens';
import { useOpenCard } from '../useOpenCard';
import { binderEditorRow } from './binderEditor';
import styles from './BinderStrip.module.css';
import { followSwipeAway } from './followSwipeAway';
import { followSwipeUp } from './followSwipeUp';

interface Props {
  /** The cards of one page, in reading order. */
  rows: readonly ScanRow[];
  /** The formatted total, in the user's currency. */
  totalText: string;
  onHide: () => void;
}

/**
 * The cards of the binder page that was taken last: a tap corrects one, a swipe upwards takes it out of the list. A swipe
 * to the side hides them all, and they stay in the list.
 */
export function BinderStrip({ rows, totalText, onHide }: Props) {
  const { t } = useTranslation();
  const text = (key: string, params?: object) => t(`components.binderStrip.${key}`, { ...params });
  const count = rows.reduce((sum, row) => sum + scanRowQuantity(row), 0);
  const strip = useRef<HTMLDivElement>(null);
  const first = rows[0]?.id;
  useWhenChanged(first, () => strip.current!.scrollTo({ left: 0, behavior: 'smooth' }));

  const { resetBatterySaverTimer } = useCameraHostContext();
  const panel = useRef<HTMLDivElement>(null);
  const page = useEffectEvent(() => first);
  const hide = useEffectEvent(onHide);
  useEffect(
    () =>
      followSwipeAway({
        panel: panel.current!,
        strip: strip.current!,
        page: () => page(),
        onBegin: resetBatterySaverTimer,
        onGone: () => hide(),
      }),
    [resetBatterySaverTimer],
  );

  return (
    <div ref={panel} className={styles.panel} data-testid="binder-strip">
      <div ref={strip} className={styles.strip}>
        <div role="img" aria-label={text('totalA11y', { count, total: totalText })} className={styles.total}>
          <CustomText numberOfLines={1} tabular className={styles.count}>
            {text('cardCount', { count })}
          </CustomText>
          <CustomText numberOfLines={1} tabular className={styles.sum}>
            {totalText}
          </CustomText>
        </div>
        {rows.map((row) => (
          <Tile key={row.id} row={row} />
        ))}
      </div>
      <IconButton
        icon="close"
        size={18}
        accessibilityLabel={text('hideA11y')}
        className={styles.hide}
        onPress={onHide}
      />
    </div>
  );
}

function Tile({ row }: { row: ScanRow }) {
  const { t } = useTranslation();
  const item = usePeekItem(row.cardId);
  useAnyValuesVersion();
  const { resetBatterySaverTimer } = useCameraHostContext();
  const { deleteById } = useScanListActions();
  const openCard = useOpenCard();
  const longPress = useLongPress(() => openCard(row.cardId));
  const tile = useRef<HTMLDivElement>(null);
  const warning = useRef<HTMLSpanElement>(null);
  useEffect(
    () =>
      followSwipeUp({
        element: tile.current!,
        warning: warning.current!,
        onBegin: resetBatterySaverTimer,
        onThrow: () => deleteById(row.id),
      }),
    [row.id, deleteById, resetBatterySaverTimer],
  );
  const price = item && (getScanRowValueConvertedWithSymbol(row) ?? '—');
  return (
    <div ref={tile} className={styles.place}>
      <Pressable
        {...longPress}
        testID={`binder-tile-${row.id}`}
        accessibilityLabel={
          item ? [item.name, item.setName, price].filter(Boolean).join(', ') : t('common.loading')
        }
        aria-description={t('components.binderStrip.tileHint')}
        className={styles.tile}
        onPress={() => {
          resetBatterySaverTimer();
          binderEditorRow.set(row.id);
        }}
      >
        <CachedImage uri={imageUrl(item, 'thumb')} className={styles.picture} />
        <span ref={warning} className={styles.warning}>
          <MaterialDesignIcons name="trash-can-outline" size={24} />
        </span>
        <CustomText numberOfLines={1} tabular className={styles.price}>
          {price}
        </CustomText>
      </Pressable>
    </div>
  );
}
