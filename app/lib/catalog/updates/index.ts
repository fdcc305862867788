/** Decides when to look for updates: soon after the start, when the user or the network comes back, after failures. */
import { isNetworkOnline, subscribeNetworkOnline } from '@app/lib/network';
import { appState } from '@platform/appState';
import { whenIdle } from '@platform/idle';
import { getLastCheckAt } from '../status';
import { startOrJoinRun } from './run';

const FIRST_RUN_WITHIN_MS = 3000;
export const RETRY_DELAYS_MS = [5000, 5000, 5000, 5000, 5000];
/** Returning to the app looks for updates only when the last check is older than this. */
export const FOREGROUND_STALE_MS = 600_000;

/** The events of the phone that the scheduler follows. */
export interface SchedulerEnvironment {
  appState: Pick<typeof appState, 'current' | 'watch'>;
  isOnline(): boolean;
  addOnlineListener(listener: (online: boolean) => void): { remove(): void };
  whenIdle: typeof whenIdle;
}

const PHONE: SchedulerEnvironment = {
  appState,
  isOnline: isNetworkOnline,
  addOnlineListener: subscribeNetworkOnline,
  whenIdle,
};

/** Looks for updates at once, or joins the check that is running. Never fails. */
export const checkForUpdates = (): Promise<boolean> => startOrJoinRun({ isRetry: false });

/** Returns a function that stops the scheduler; a running check is not cancelled. */
export function startCatalogScheduler(phone: SchedulerEnvironment = PHONE): () => void {
  let inForeground = phone.appState.current !== 'background';
  let stopped = false;
  let lastRunFailed = false;
  let lastRunEndedAt = 0;
  let retries = 0;
  let exhausted = false;
  let retryTimer: ReturnType<typeof setTimeout> | undefined;
  let watched: Promise<boolean> | undefined;

  function run(isRetry = false) {
    clearTimeout(retryTimer);
    const current = startOrJoinRun({ isRetry });
    if (current === watched) return;
    watched = current;
    void current.then(conclude);
  }

  function conclude(succeeded: boolean) {
    if (stopped) return;
    lastRunFailed = !succeeded;
    lastRunEndedAt = Date.now();
    clearTimeout(retryTimer);
    if (succeeded) {
      retries = 0;
      exhausted = false;
    } else if (retries >= RETRY_DELAYS_MS.length) exhausted = true;
    else if (inForeground && phone.isOnline()) retryTimer = setTimeout(run, RETRY_DELAYS_MS[retries++], true);
  }

  function runWhenDue() {
    retries = 0;
    const lastCheck = getLastCheckAt() ?? 0;
    const since = exhausted ? Math.max(lastCheck, lastRunEndedAt) : lastCheck;
    const age = Date.now() - since;
    // A check in the future was noted before the clock was set back.
    if ((lastRunFailed && !exhausted) || age > FOREGROUND_STALE_MS || age < 0) run();
  }

  const cancelFirstRun = phone.whenIdle(run, FIRST_RUN_WITHIN_MS);
  const unwatchState = phone.appState.watch(() => {
    const { current } = phone.appState;
    if (current === 'background') {
      inForeground = false;
      clearTimeout(retryTimer);
    } else if (current === 'active' && !inForeground) {
      inForeground = true;
      runWhenDue();
    }
  });
  const network = phone.addOnlineListener((online) => {
    if (!online) clearTimeout(retryTimer);
    else if (inForeground) runWhenDue();
    else retries = 0;
  });

  return () => {
    stopped = true;
    cancelFirstRun();
    clearTimeout(retryTimer);
    unwatchState();
    network.remove();
  };
}
