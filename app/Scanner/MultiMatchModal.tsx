import { useEffect, useMemo } from 'react';
import { announce } from '@platform/announce';
import { whenIdle } from '@platform/idle';
import { updateSetting } from '@app/actions/scannerActions';
import { useCameraHostContext } from '@app/components/camera/CameraHostContext';
import { gradeA11yLabel } from '@app/components/cards/gradeLabels';
import { conditionNameKey } from '@app/components/catalog/Condition';
import { MultiMatchChooser } from '@app/components/scans/MultiMatchChooser';
import { ConditionMenu } from '@app/components/scans/ScanOptionMenu';
import { Chip } from '@app/components/ui/Chip';
import { SelectAnchor } from '@app/components/ui/SelectMenu';
import { getPauseForMultiMatch } from '@app/config/scannerSettings';
import { gradeShortLabel } from '@app/lib/catalog/grading';
import { peekItem } from '@app/lib/catalog/itemCache';
import { useTranslation } from '@app/lib/i18n';
import {
  idCache,
  scanAddOptions,
  setStickyCondition,
  setStickyGrade,
  useScanDefaults,
  useScanListActions,
  useScanListData,
  type MatchSelection,
} from '@app/lib/scanList';
import { useScannerSettings } from '@app/lib/scannerSettings';
import { track } from '@app/lib/toolTelemetry';
import { store } from '@app/store/handle';
import { useAppDispatch } from '@app/store/useAppState';
import { useOpenCard } from './useOpenCard';

/** The longest wait until the chosen card is added, which happens when idle so that the choice is painted first. */
const ADD_WITHIN_MS = 500;

const NO_CARDS: readonly string[] = [];

/** The choices that were already shown to the user. */
const opened = new WeakSet<MatchSelection>();

const isFromPhoto = ({ source }: MatchSelection) => source === 'photo';

/** Asks for each card that looks like several which one it is, in the order in which they were scanned. */
export function MultiMatchModal({ onForget }: { onForget: () => void }) {
  const { t } = useTranslation();
  const text = (key: string, params?: object) => t(`components.multiMatchModal.${key}`, { ...params });
  const list = useScanListActions();
  const queue = useScanListData(({ matchesRequireSelection }) => matchesRequireSelection);
  const defaults = useScanDefaults();
  const settings = useScannerSettings();
  const openCard = useOpenCard();
  const { resetBatterySaverTimer } = useCameraHostContext();
  const head = queue[0];
  const matchIds = useMemo(() => head?.matches.map(({ id }) => id) ?? NO_CARDS, [head]);

  useEffect(() => {
    if (!head || opened.has(head)) return;
    opened.add(head);
    if (!isFromPhoto(head)) track({ k: 'chooser', outcome: 'opened' });
  }, [head]);

  const drop = (choice: MatchSelection) => {
    // Choosing counts as activity, or "Camera paused" would cover the card that was just picked.
    resetBatterySaverTimer();
    list.setMatchesRequireSelection((waiting) => (waiting[0] === choice ? waiting.slice(1) : waiting));
  };

  function take(choice: MatchSelection, cardId: string) {
    // The choice was answered or dropped meanwhile.
    if (list.data.matchesRequireSelection[0] !== choice) return;
    const { rescannable, batch, order, source, matches } = choice;
    list.addCardIds([cardId], {
      rescannable,
      batch,
      orders: order === undefined ? undefined : [order],
      source,
    });
    if (!isFromPhoto(choice)) {
      const best = matches[0]!.id;
      track({ k: 'chooser', outcome: cardId === best ? 'top' : 'other' });
      if (cardId !== best) track({ k: 'confusion', from: best, to: cardId, via: 'chooser' });
    }
    drop(choice);
    const left = list.data.matchesRequireSelection.length;
    const added = text('addedA11y', { name: peekItem(cardId)?.name ?? '' });
    announce([added, left > 0 && text('groupsLeft', { count: left })].filter(Boolean).join(' '));
  }

  return (
    <MultiMatchChooser
      matchIds={matchIds}
      moreCount={Math.max(0, queue.length - 1)}
      closeConfirmBody={text('cardNotAdded', { count: queue.length })}
      pricing={{ defaults, options: scanAddOptions(store.getState()) }}
      accessory={<Accessories />}
      onSelect={(cardId) => head && whenIdle(() => take(head, cardId), ADD_WITHIN_MS)}
      onSkip={() => {
        if (!head) return;
        if (!isFromPhoto(head)) track({ k: 'chooser', outcome: 'dismissed' });
        drop(head);
      }}
      onRescan={
        head?.rescannable
          ? () => {
              idCache.removeIDs(matchIds);
              onForget();
              drop(head);
            }
          : undefined
      }
      onCloseConfirmed={() => {
        resetBatterySaverTimer();
        list.setMatchesRequireSelection(() => []);
      }}
      onOpenCard={openCard}
      key={settings.mode}
    />
  );
}

/**
 * The settings beside the choice: whether the scanner pauses meanwhile, and in which condition or grade the card is
 * added.
 */
function Accessories() {
  const { t } = useTranslation();
  const text = (key: string, params?: object) => t(`components.multiMatchModal.${key}`, { ...params });
  const dispatch = useAppDispatch();
  const settings = useScannerSettings();
  const waits = getPauseForMultiMatch(settings);
  const { binder } = scanAddOptions(store.getState());
  const { setMenuHold } = useScanListActions();
  const { condition, grade: sticky, lastGrade } = useScanDefaults();
  const grade = binder ? null : sticky;
  const spoken = grade ? gradeA11yLabel(grade) : t(conditionNameKey(condition));
  return (
    <>
      <Chip
        selected={waits}
        accessibilityLabel={text('pauseScanner')}
        onPress={() => dispatch(updateSetting('pauseForMultiMatch', !waits))}
      >
        {text(waits ? 'paused' : 'pause')}
      </Chip>
      <ConditionMenu
        selected={grade ? null : condition}
        onSelect={setStickyCondition}
        grade={binder ? undefined : { current: grade, shortcut: lastGrade, onPick: setStickyGrade }}
        onHold={setMenuHold}
        anchor={(menu) => (
          <SelectAnchor
            {...menu}
            compact
            label={`${text('pricesFor')} ${grade ? gradeShortLabel(grade) : condition}`}
            accessibilityLabel={text('pricesForA11y', { value: spoken })}
          />
        )}
      />
    </>
  );
}
