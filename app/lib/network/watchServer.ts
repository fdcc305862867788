/**
 * Polls the server while the app is offline. A phone may have a network and still not reach the server. Requests that
 * fail then set the app offline, and no event of the device tells when the server is back.
 */
import { appState } from '@platform/appState';
import { request } from '@platform/http';
import { network } from '@platform/network';
import { createSignal } from '@platform/signal';
import { syncUserData } from '@app/actions/collectionActions';
import { setOffline } from '@app/actions/tempActions';
import { SUPABASE_KEY, SUPABASE_URL } from '@app/config/backend';
import { followState } from '@app/store/follow';
import { store } from '@app/store/handle';

const FIRST_PAUSE_MS = 2000;
const LONGEST_PAUSE_MS = 60_000;
const ANSWER_LIMIT_MS = 10_000;

const wanted = createSignal();

/** Polls again soon, for a user who is waiting: after a long time offline the next poll may be a minute away. */
export const askServerSoon = wanted.emit;

/** Any answer will do, a refusal too. */
const isReached = (): Promise<boolean> =>
  request(`${SUPABASE_URL}/rest/v1/`, {
    method: 'HEAD',
    headers: { apikey: SUPABASE_KEY },
    cache: 'no-store',
    timeLimit: ANSWER_LIMIT_MS,
  }).then(
    () => true,
    () => false,
  );

export function watchServer(): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let pause = FIRST_PAUSE_MS;
  let reachedAt = -Infinity;
  /** Answers to polls of an earlier round are stale. */
  let round = 0;

  const isWanted = () =>
    store.getState().tempReducer.offline && network.online && appState.current === 'active';

  function begin() {
    round++;
    clearTimeout(timer);
    if (isWanted()) timer = setTimeout(() => void ask(round), pause);
  }

  async function ask(asked: number) {
    pause = Math.min(pause * 2, LONGEST_PAUSE_MS);
    const reached = await isReached();
    if (asked !== round) return;
    if (!reached) return begin();
    reachedAt = Date.now();
    store.dispatch(setOffline(false));
    store.dispatch(syncUserData('online'));
  }

  function beginAnew() {
    pause = FIRST_PAUSE_MS;
    begin();
  }

  const stops = [
    network.watch(beginAnew),
    appState.watch(beginAnew),
    wanted.subscribe(() => pause > 2 * FIRST_PAUSE_MS && beginAnew()),
    followState(
      ({ tempReducer }) => tempReducer.offline,
      // A server that answers this question and nothing else isn't asked again and again.
      () => (Date.now() - reachedAt < LONGEST_PAUSE_MS ? begin() : beginAnew()),
    ),
    () => {
      round++;
      clearTimeout(timer);
    },
  ];
  return () => stops.forEach((stop) => stop());
}
