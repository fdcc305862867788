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

const PAUSE_MS = 3000;
/** After this time the pauses grow. */
const EAGER_MS = 120_000;
const LONGEST_PAUSE_MS = 60_000;
const ANSWER_LIMIT_MS = 10_000;

const wanted = createSignal();

/** Polls again soon, for a user who is waiting: after a long time offline the next poll may be a minute away. */
export const askServerSoon = wanted.emit;

/**
 * Any answer will do, a refusal too, but for those that others give in the server's place: a proxy that can't reach it,
 * or a Wi-Fi with its login page.
 */
const isReached = (): Promise<boolean> =>
  request(`${SUPABASE_URL}/rest/v1/`, {
    method: 'HEAD',
    headers: { apikey: SUPABASE_KEY },
    cache: 'no-store',
    timeLimit: ANSWER_LIMIT_MS,
  }).then(
    ({ status, headers }) =>
      ![502, 503, 504].includes(status) && !headers.get('content-type')?.startsWith('text/html'),
    () => false,
  );

export function watchServer(): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let pause = PAUSE_MS;
  let eagerUntil = 0;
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

  /** Doesn't wait for the answer before the next poll: a connection that was lost on the way never gives one. */
  async function ask(asked: number) {
    if (Date.now() >= eagerUntil) pause = Math.min(pause * 2, LONGEST_PAUSE_MS);
    timer = setTimeout(() => void ask(asked), pause);
    const reached = await isReached();
    if (!reached || asked !== round) return;
    reachedAt = Date.now();
    store.dispatch(setOffline(false));
    store.dispatch(syncUserData('online'));
  }

  function beginAnew() {
    pause = PAUSE_MS;
    eagerUntil = Date.now() + EAGER_MS;
    begin();
  }

  const stops = [
    network.watch(beginAnew),
    appState.watch(beginAnew),
    wanted.subscribe(() => pause > PAUSE_MS && beginAnew()),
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
