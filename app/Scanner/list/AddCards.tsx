/*
 * Lets cards be picked by hand and puts each one on the scan list, while the picker stays open for
 * more. A pick first makes sure that the card's data is loaded, then adds it, and then updates the
 * count, the announcement and the logs. The counts belong to one opening of the picker and are
 * separate from the list itself.
 */
import { useRef, useState } from 'react';
import { announce } from '@platform/announce';
import { MatchPickerModal, type PickResult } from '@app/components/scans/MatchPicker';
import { usePausedScanner } from '@app/components/scans/usePausedScanner';
import { ensureItems, peekItem } from '@app/lib/catalog/itemCache';
import { useTranslation } from '@app/lib/i18n';
import { notify } from '@app/lib/notices';
import { useScanListActions } from '@app/lib/scanList';
import { track } from '@app/lib/toolTelemetry';
import { useAppState } from '@app/store/useAppState';
import { logScanManualAdd } from '@app/utils/analytics';
import { useWhenChanged } from '@app/utils/hiddenScreens';
import { recordErrorOnce } from '@app/utils/logs';
import { useOpenCard } from '../useOpenCard';

/**
 * One shared empty map serves as start and reset; updates copy the map and never write into it.
 */
const NONE: ReadonlyMap<string, number> = new Map();

interface Props {
  visible: boolean;
  onClose: () => void;
}

/** For cards that won't scan: each tap on a found card adds it to the list. */
export function ScanListAddCardsModal({ visible, onClose }: Props) {
  const { t } = useTranslation();
  const { addCardIds } = useScanListActions();
  const openCard = useOpenCard();
  const region = useAppState(({ listReducer }) => listReducer.region);
  usePausedScanner(visible);
  const [counts, setCounts] = useState(NONE);
  // A ref, since the time is only reported with each added card and needn't cause a render.
  const openedAt = useRef(0);
  useWhenChanged(visible, () => {
    if (visible) openedAt.current = Date.now();
  });

  async function add(result: PickResult) {
    if (result.kind !== 'pick') return;
    const { cardId } = result;
    try {
      // Awaited before the card is added: if loading fails, the list stays as it was and the
      // notice below appears.
      await ensureItems([cardId]);
      addCardIds([cardId], { manual: true });
      const item = peekItem(cardId);
      if (!item) return;
      // Counts from the latest state, because several taps may be waiting at once: two taps on one
      // card give 1, then 2. The new map lets React see the change.
      setCounts((before) => new Map(before).set(cardId, (before.get(cardId) ?? 0) + 1));
      announce(t('screens:scanner.addCards.addedAnnounce', { name: item.name }));
      logScanManualAdd();
      track({ k: 'manual_add', modalOpenedAt: openedAt.current });
    } catch (error) {
      recordErrorOnce(error);
      notify({ messageKey: 'screens:card.cardNotFound' }, 'error');
    }
  }

  return (
    <MatchPickerModal
      visible={visible}
      mode="add"
      initialRegion={region}
      addedCounts={counts}
      onClose={() => {
        // Only the figures in the picker start again from zero; the added cards stay on the list.
        setCounts(NONE);
        onClose();
      }}
      onResult={(result) => void add(result)}
      onOpenCard={openCard}
    />
  );
}
