/**
 * Holds requests that come while the app is locked, from links, notifications and widgets, until its user has unlocked
 * it. They are dropped when another user comes. Of several places to go only the latest counts.
 */
import NavigationService from '@app/navigation/NavigationService';
import type { ParamsOf, RootParams } from '@app/navigation/routes';
import { leaveSheets } from '@app/lib/sheets/leave';
import { links } from '@platform/links';
import { getLockState, waitForUnlock } from './store';

/** One request at a time: a newer one takes the place of the older. */
function holdLatest<Request>(carryOut: (request: Request) => void): (request: Request) => void {
  let held: { request: Request } | undefined;
  return (request) => {
    const isWaiting = held !== undefined;
    held = { request };
    if (isWaiting) return;
    void waitForUnlock().then((unlocked) => {
      const latest = held!;
      held = undefined;
      if (unlocked) carryOut(latest.request);
    });
  };
}

const holdDestination = holdLatest<{ go: () => boolean; onFailure?: () => void }>(({ go, onFailure }) => {
  if (!go()) onFailure?.();
});

/** For navigation that the user didn't ask for inside the app. */
export function navigateOrHold<Name extends keyof RootParams>(
  name: Name,
  params?: RootParams[Name],
  onFailure?: () => void,
): 'navigated' | 'failed' | 'held' {
  const go = () => {
    // A request that waits for the user's answer counts as on its way.
    let isOnItsWay = true;
    leaveSheets(() => (isOnItsWay = NavigationService.navigate(name, ...([params] as ParamsOf<Name>))));
    return isOnItsWay;
  };
  if (!getLockState().isLocked) return go() ? 'navigated' : 'failed';
  holdDestination({ go, onFailure });
  return 'held';
}

export function runWhenUnlocked(work: () => void): void {
  if (!getLockState().isLocked) return work();
  void waitForUnlock().then((unlocked) => {
    if (unlocked) work();
  });
}

const holdUrl = holdLatest<{ url: string; listener: (url: string) => void }>(({ url, listener }) =>
  listener(url),
);

/** Hears of addresses that come while the app runs; returns an unsubscribe function. */
export const subscribeHeldUrls = (listener: (url: string) => void): (() => void) =>
  links.on((url) => {
    if (getLockState().isLocked) holdUrl({ url, listener });
    else listener(url);
  });
