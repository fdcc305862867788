/**
 * What is asked of the app while it is locked, by links, notifications and widgets, waits here until its user has
 * opened it, and is forgotten when another comes. Of several places to go only the latest counts.
 */
import NavigationService from '@app/navigation/NavigationService';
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

interface Destination {
  name: string;
  params?: object;
  onFailure?: () => void;
}

const holdDestination = holdLatest<Destination>(({ name, params, onFailure }) => {
  if (!NavigationService.navigate(name, params)) onFailure?.();
});

/** For navigation that the user didn't ask for inside the app. */
export function navigateOrHold(
  name: string,
  params?: object,
  onFailure?: () => void,
): 'navigated' | 'failed' | 'held' {
  if (!getLockState().isLocked) return NavigationService.navigate(name, params) ? 'navigated' : 'failed';
  holdDestination({ name, params, onFailure });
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

/** Hears of addresses that come while the app runs; returns the way out. */
export const subscribeHeldUrls = (listener: (url: string) => void): (() => void) =>
  links.on((url) => {
    if (getLockState().isLocked) holdUrl({ url, listener });
    else listener(url);
  });
