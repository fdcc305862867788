/** What the scanner waits for: cards that look like several, until the user says which they are, and open menus. */
import { getPauseForMultiMatch, SCANNER_MODE } from '@app/config/scannerSettings';
import { pin } from '@app/lib/catalog/itemCache';
import { noteChoice } from '@app/lib/openChoices';
import { followChanges } from '@app/store/follow';
import { store, type AppState } from '@app/store/handle';
import type { MatchSelection } from './matches';

/** Whether the scanner waits while cards wait for the user's choice. */
export function waitsForChoice({ cardScannerReducer: { settings } }: AppState): boolean {
  return getPauseForMultiMatch(settings) || settings.mode === SCANNER_MODE.binder;
}

export function createChoices(onChange: () => void) {
  let queue: readonly MatchSelection[] = [];
  let holdsMenu = false;
  followChanges(waitsForChoice, onChange);

  return {
    /** In the order in which they wait. */
    get queue() {
      return queue;
    },
    get stopScanner() {
      return holdsMenu || (queue.length > 0 && waitsForChoice(store.getState()));
    },

    change(change: (queue: readonly MatchSelection[]) => readonly MatchSelection[]) {
      const next = change(queue);
      if (next === queue) return;
      queue = next;
      // A catalogue that changes meanwhile would empty the choice, and the scanner would wait for it for ever.
      pin(
        'scanChoices',
        queue.flatMap(({ matches }) => matches.map(({ id }) => id)),
      );
      noteChoice('scanner', queue.length > 0);
      onChange();
    },

    /** A menu that stays open keeps the scanner waiting. */
    holdMenu(hold: boolean) {
      holdsMenu = hold;
      onChange();
    },
  };
}
