/**
 * Reports once to the backend where a new installation came from. Installations that are older than this feature never
 * do.
 */
import { appState } from '@platform/appState';
import { appStore } from '@platform/appStore';
import { request } from '@platform/http';
import { whenIdle } from '@platform/idle';
import { keyValueStore } from '@platform/keyValue';
import { deviceLocales } from '@platform/locale';
import { SUPABASE_KEY, SUPABASE_URL } from '@app/config/backend';
import { getCurrentVersion } from '@app/services/appVersion';
import { getAnalyticsInstanceId, setInstallSourceProperties } from '@app/utils/analytics';
import { recordErrorOnce } from '@app/utils/logs';
import { readStoredJson } from '@app/utils/storedJson';
import {
  fallback,
  filledText,
  INVALID,
  number,
  object,
  text,
  textOrNull,
  where,
} from '@app/utils/validation';

const MAX_ATTEMPTS = 8;
/**
 * Ten minutes, so that switching back and forth between apps doesn't use up the attempts.
 */
const MIN_ATTEMPT_GAP_MS = 600_000;
/**
 * Seven days, counted from the making of the id and not from the first attempt.
 */
const GIVE_UP_AFTER_MS = 7 * 24 * 3_600_000;
const REPORT_TIMEOUT_MS = 30_000;

/** Statuses after which the report is retried, since they say nothing about the report itself. */
const PASSING = [401, 404, 408, 429];

const KEYS = {
  id: 'installSource.id',
  checked: 'installSource.checked',
  state: 'installSource.state',
};

interface Answer {
  source: string;
  campaignId: string | null;
}

/** The answer that ends the reports. Until it is final, the backend may still find out more, and is asked again. */
const finalAnswer = object({
  source: text,
  campaignId: textOrNull,
  final: where((value) => value === true),
});

/**
 * Kept between starts, so attempts add up over the whole life of the installation. Once "final" is
 * set, no report is sent again.
 */
interface State {
  attempts: number;
  lastAttemptAt: number;
  final: Answer | null;
}

interface Installation {
  id: string;
  createdAt: number;
}

const UNKNOWN: Answer = { source: 'unknown', campaignId: null };
const values = keyValueStore();

const storedState = object<State>({
  attempts: number,
  lastAttemptAt: number,
  final: fallback(object<Answer>({ source: text, campaignId: textOrNull }), null),
});
const storedInstallation = object<Installation>({ id: filledText, createdAt: number });

const readState = (): State =>
  readStoredJson(KEYS.state, storedState) ?? { attempts: 0, lastAttemptAt: 0, final: null };
const writeState = (state: State) => values.set(KEYS.state, JSON.stringify(state));

/**
 * Stores the answer beside the count of attempts, then hands it to analytics. UNKNOWN ends the
 * reports just as a real answer does.
 */
function finish(final: Answer) {
  writeState({ ...readState(), final });
  setInstallSourceProperties(final.source, final.campaignId);
}

/** Only the very first start of all can make an id. */
function installation(isNew: boolean): Installation | null {
  if (isNew && !values.has(KEYS.checked) && !values.has(KEYS.id))
    values.set(KEYS.id, JSON.stringify({ id: crypto.randomUUID(), createdAt: Date.now() }));
  // Set on every start, with or without an id. An installation that was there before thus gets the
  // mark but no id, and can't be taken for a new one later.
  values.set(KEYS.checked, '1');
  return readStoredJson(KEYS.id, storedInstallation);
}

async function describe({ id, createdAt }: Installation) {
  // A referrer that can't be read becomes undefined, and the report goes out without it.
  const [referrer, appInstanceId] = await Promise.all([
    appStore.installReferrer().catch(() => undefined),
    getAnalyticsInstanceId(),
  ]);
  const [locale] = deviceLocales();
  // Long values are cut to a fixed length, and fields that are undefined drop out of the JSON.
  return {
    installId: id,
    createdAtMs: createdAt,
    platform: 'android',
    appVersion: getCurrentVersion().slice(0, 32) || 'unknown',
    region: locale?.region,
    locale: locale?.tag.slice(0, 35),
    timeZone: Intl.DateTimeFormat().resolvedOptions().timeZone,
    android: { ...referrer, referrer: referrer?.referrer.slice(0, 2048) ?? null, appInstanceId },
  };
}

/** Returns "later" when a retry may succeed. */
async function report(known: Installation): Promise<Answer | 'later'> {
  // A lost connection and a timeout both end as undefined, which is treated below as a reason to
  // retry.
  const answer = await request(`${SUPABASE_URL}/functions/v1/install-source`, {
    method: 'POST',
    headers: {
      apikey: SUPABASE_KEY,
      authorization: `Bearer ${SUPABASE_KEY}`,
      'content-type': 'application/json',
    },
    body: JSON.stringify(await describe(known)),
    signal: AbortSignal.timeout(REPORT_TIMEOUT_MS),
  }).catch(() => undefined);
  // The backend refuses the report itself, and sending it again would change nothing, so this
  // counts as an answer.
  if (answer?.status === 400) return UNKNOWN;
  if (!answer?.ok) {
    // Server errors and the passing statuses are expected and stay silent. Another status, such as
    // 403, is recorded, yet is retried all the same.
    if (answer && answer.status < 500 && !PASSING.includes(answer.status))
      recordErrorOnce(new Error(`install-source HTTP ${answer.status}`));
    return 'later';
  }
  // A body that is no JSON, or whose "final" isn't true, leads to "later" although the request
  // went well.
  const told = finalAnswer(await answer.json().catch(() => null));
  return told === INVALID ? 'later' : { source: told.source, campaignId: told.campaignId };
}

/**
 * Makes at most one report, and none if an answer is stored, the limits are reached or the last
 * attempt is too recent.
 */
async function attempt(known: Installation): Promise<void> {
  const { attempts, lastAttemptAt, final } = readState();
  // The time limit holds only after one attempt. If the app is first able to report eight days
  // after its id was made, it still sends one report, and gives up if that brings no final answer.
  const isOver = (made: number) =>
    made >= MAX_ATTEMPTS || (made > 0 && Date.now() - known.createdAt >= GIVE_UP_AFTER_MS);
  if (final) return;
  if (isOver(attempts)) return finish(UNKNOWN);
  // Negative when the clock has been set back. The gap is then ignored, as it could otherwise
  // block reports for a long time.
  const since = Date.now() - lastAttemptAt;
  if (attempts > 0 && since >= 0 && since < MIN_ATTEMPT_GAP_MS) return;
  // Counted before the report is sent, even if the app ends meanwhile.
  writeState({ attempts: attempts + 1, lastAttemptAt: Date.now(), final: null });
  // The check after this uses attempts + 1, the count already stored: when the eighth report
  // fails, UNKNOWN is stored at once and not at the next start.
  const answer = await report(known);
  if (answer !== 'later') finish(answer);
  else if (isOver(attempts + 1)) finish(UNKNOWN);
}

/** Returns a function that stops it. */
export function startInstallSource(isNew: boolean): () => void {
  const known = installation(isNew);
  if (!known) return () => {};
  const { final } = readState();
  // Analytics is given the stored answer again on each start, and nothing is watched or sent.
  if (final) {
    setInstallSourceProperties(final.source, final.campaignId);
    return () => {};
  }
  // Start and return to the foreground can both queue an attempt. Without this flag two could run
  // side by side, as a report may take up to 30 seconds.
  let isTrying = false;
  const begin = () =>
    whenIdle(() => {
      if (isTrying) return;
      isTrying = true;
      void attempt(known)
        .catch(recordErrorOnce)
        .finally(() => (isTrying = false));
    }, 500);
  begin();
  // No timer drives the retries: each return to the foreground asks for one, and attempt() decides
  // whether it is due.
  return appState.watch(() => appState.current === 'active' && begin());
}
