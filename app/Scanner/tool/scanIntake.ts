/**
 * Decides what becomes of detected cards. A card that is still in view isn't taken again, and nothing is taken for a
 * scanner that the user has left meanwhile.
 */
import { announce } from '@platform/announce';
import { playHaptic } from '@platform/haptics';
import { isCurrentActivationEvent } from '@app/components/camera/activationGen';
import type { CameraHost } from '@app/components/camera/CameraHostContext';
import { playSound } from '@app/components/camera/chimeSounds';
import { SCANNER_MODE } from '@app/config/scannerSettings';
import { ensureItems, peekItem } from '@app/lib/catalog/itemCache';
import { i18n } from '@app/lib/i18n';
import { notify } from '@app/lib/notices';
import { getValueForPreferredVariant } from '@app/lib/prices/cardValues';
import { idCache, scanAddOptions, waitsForChoice, type MatchGroup, type ScanList } from '@app/lib/scanList';
import { getScannerSettings } from '@app/lib/scannerSettings';
import { track } from '@app/lib/toolTelemetry';
import { store } from '@app/store/handle';
import { logScanCardDetected } from '@app/utils/analytics';
import { recordErrorOnce } from '@app/utils/logs';
import { createMatchPipeline, type MatchBatch } from './matchPipeline';

export const MODE_NAMES: Readonly<Record<number, 'auto' | 'tap' | 'binder'>> = {
  [SCANNER_MODE.auto]: 'auto',
  [SCANNER_MODE.tap]: 'tap',
  [SCANNER_MODE.binder]: 'binder',
};

interface MatchOptions {
  /** The cards are on a photo from the library. */
  photo?: boolean;
  /** The camera still sees the cards. */
  rescannable?: boolean;
  /** The binder page that they belong to. */
  batch?: number;
  /** Called with the number of cards that were added at once; the others wait for the user's choice. */
  onAccepted?: (added: number) => void;
}

interface Scanner {
  readonly host: Pick<CameraHost, 'activationGenSync' | 'activeToolSync' | 'resetBatterySaverTimer'>;
  /** The scanner is the screen in front. */
  readonly isFocused: boolean;
}

export function createScanIntake(list: ScanList, first: Scanner) {
  let scanner = first;
  const run = createMatchPipeline();
  const shownErrors = new Set<string>();
  /** Batches under way that will ask the user: what comes after them has to wait. */
  let asking = 0;

  const mode = () => getScannerSettings().mode;

  /** Who has pressed something hears of every failure; the camera alone tells each of them once. */
  function fail(error: unknown, wasPressed: boolean) {
    const text = String(error);
    if (wasPressed || !shownErrors.has(text)) notify({ messageKey: 'toasts:scanner.matchFailed' }, 'error');
    shownErrors.add(text);
    recordErrorOnce(error);
  }

  function accept(batch: MatchBatch, rescannable: boolean, { photo, batch: page, onAccepted }: MatchOptions) {
    const { soundOnScan, vibrateOnScan } = getScannerSettings();
    if (soundOnScan) playSound(isValuable(batch) ? 'high' : 'normal');
    if (vibrateOnScan) playHaptic('Flick');
    const added = list.handleNewMatches(batch, {
      rescannable,
      ...(page !== undefined && { batch: page }),
      ...(photo && { source: 'photo' }),
    });
    logScanCardDetected(batch.length, MODE_NAMES[mode()] ?? 'other');
    scanner.host.resetBatterySaverTimer();
    if (onAccepted) return onAccepted(added);
    // For screen readers. Cards with several candidates are left out, since a dialog asks for those.
    const names = batch.flatMap(([best, other]) => (other ? [] : (peekItem(best!.id)?.name ?? [])));
    if (names.length > 0)
      announce(i18n.t('screens:scanner.addCards.addedAnnounce', { name: names.join(', ') }));
  }

  return {
    /** The scanner as it is since the latest render. */
    update(next: Scanner) {
      scanner = next;
    },

    /** True from the moment that an unsure card arrives until the user is asked which one it is. */
    isAsking: () => asking > 0,

    /** With `dedupe`, the card that was taken last isn't taken again while it stays in view. */
    processDetectionMatches(
      groups: readonly MatchGroup[],
      dedupe: boolean,
      gen: number | undefined,
      options: MatchOptions = {},
    ) {
      const { host } = scanner;
      const batchGen = gen ?? host.activationGenSync.value;
      const isOurs = () => scanner.isFocused && isCurrentActivationEvent(batchGen, 'scanner', host);
      if (!isOurs()) return;

      const idsOf = (group: MatchGroup) => group.map(({ id }) => id);
      const batch = dedupe ? groups.filter((group) => !idCache.checkInGroup(idsOf(group))) : groups;
      if (batch.length < groups.length) track({ k: 'dupes', count: groups.length - batch.length });
      if (batch.length === 0) return;
      if (options.photo) track({ k: 'photo', outcome: 'matched' });

      const batchMode = mode();
      const asks = waitsForChoice(store.getState()) && batch.some((group) => group.length > 1);
      if (asks) asking++;
      void run(batch, {
        ensure: ensureItems,
        isCurrent: () => isOurs() && mode() === batchMode,
        onAccept: () => accept(batch, options.rescannable ?? dedupe, options),
        // The card may be shown again at once.
        onStale: () => dedupe && idCache.removeIDs(batch.flatMap(idsOf)),
        onError: (error) => fail(error, !dedupe),
      }).then(() => {
        if (asks) asking--;
      });
    },
  };
}

/** Whether any of the cards is worth more than the user's threshold. */
function isValuable(batch: MatchBatch): boolean {
  const { highValueChimeEnabled, highValueThreshold } = getScannerSettings();
  if (!highValueChimeEnabled) return false;
  const { defaultVariant } = scanAddOptions(store.getState());
  return batch.some(([best]) => {
    const value = best && getValueForPreferredVariant(best.id, defaultVariant);
    return typeof value === 'number' && value > highValueThreshold;
  });
}
