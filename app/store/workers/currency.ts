/**
 * Keeps the currency of prices the same on the device and in the user's account. A choice made offline is uploaded
 * later.
 */
import type { SagaIterator } from 'redux-saga';
import { call, put, takeEvery, takeLatest, takeLeading } from 'redux-saga/effects';
import {
  ACCOUNT_CURRENCY_SYNC_SAGA,
  CHOOSE_CURRENCY_SAGA,
  clearCurrencyResetNotice,
  LOG_OUT,
  RETRY_CURRENCY_UPLOAD_SAGA,
  setCurrency,
  type chooseCurrency,
  type syncAccountCurrency,
} from '@app/actions/loginActions';
import {
  clearOtherPendingUploads,
  clearPendingCurrency,
  clearPendingUpload,
  currencyChangeSeq,
  currencyEntry,
  decideSignInCurrency,
  displayRate,
  getPendingUpload,
  isSupportedCurrency,
  noteCurrencyChange,
  setPendingCurrency,
  setPendingUpload,
  setQuotes,
} from '@app/lib/currency';
import { notify } from '@app/lib/notices';
import { isNetworkFailure } from '@app/lib/supabase';
import { afterOnboarding } from '@app/lib/onboarding/state';
import { recordErrorOnce } from '@app/utils/logs';
import { store } from '../handle';
import { safeWorker } from '../safeWorker';
import { fieldsOf } from '@app/utils/validation';

/** "network": retried later; "definitive": given up. */
type WriteResult = 'saved' | 'network' | 'definitive';

/**
 * Tail of the upload queue. Every write chains itself on it and then replaces it with a promise
 * that cannot reject, so a failed upload does not hold up the next one.
 */
let currencyWriteChain: Promise<unknown> = Promise.resolve();
let writes = 0;
/**
 * Number of the newest write for each user. A write that is answered late compares its own number
 * with it before it touches the pending mark.
 */
const latestWrite = new Map<string, number>();
/** Goes up with every sign-in and sign-out, which makes earlier work stale. */
let accountGeneration = 0;
/**
 * Module state, so the notice about a later sync is shown once and not for every choice made
 * offline.
 */
let hasToldOfSync = false;

const login = () => store.getState().loginReducer;

/**
 * Sorts a failed upload by whether trying again can help. A 503 gives "network", a 400 gives
 * "definitive", and so does an error without a numeric status unless isNetworkFailure recognises
 * it.
 */
export function classifyCurrencyWriteError(error: unknown): 'network' | 'definitive' {
  if (isNetworkFailure(error)) return 'network';
  const { status, code } = fieldsOf(error);
  if (typeof status !== 'number') return 'definitive';
  // These two codes refuse the login token and not the currency, so the choice is kept for a later
  // try. A 401 with another code is final.
  const isRefusedToken = status === 401 && (code === 'PGRST301' || code === 'PGRST303');
  return isRefusedToken || [0, 408, 429].includes(status) || status >= 500 ? 'network' : 'definitive';
}

/** Uploads run one after the other, so that the account ends with the last choice. */
async function writeCurrency(userId: string, code: string): Promise<WriteResult> {
  const write = ++writes;
  latestWrite.set(userId, write);
  // Before it is sent: the app may end before the answer comes.
  setPendingUpload(userId, code);
  // Clears the pending mark only if this is still the user's newest write and the mark still holds
  // its code. Otherwise an older answer would wipe the mark of a newer choice.
  const settle = () => {
    if (latestWrite.get(userId) === write && getPendingUpload(userId) === code) clearPendingUpload(userId);
  };
  // The import sits inside the chain, so a module that fails to load is handled like a failed
  // upload.
  const sent = currencyWriteChain.then(async () => {
    const { updateUserCurrency } = await import('@app/services/profile');
    await updateUserCurrency(userId, code);
  });
  currencyWriteChain = sent.catch(() => {});
  try {
    await sent;
    settle();
    return 'saved';
  } catch (error) {
    // After "network" the mark stays, which is what retryUploadWorker looks for later.
    const kind = classifyCurrencyWriteError(error);
    if (kind === 'definitive') {
      recordErrorOnce(error);
      settle();
    }
    return kind;
  }
}

/** The exchange rate from dollars, fetched when the device has none. */
async function ensureRate(code: string): Promise<number | undefined> {
  if (displayRate(code) === undefined) {
    try {
      const { loadStravoExchangeRates } = await import('@app/services/stravoExchangeRates');
      setQuotes(await loadStravoExchangeRates());
    } catch (error) {
      if (!isNetworkFailure(error)) recordErrorOnce(error);
    }
  }
  // Looked up again, since loading may have failed or the loaded rates may lack this code. Callers
  // must handle undefined.
  return displayRate(code);
}

async function currentUser(): Promise<string | null> {
  const { sessionUserId } = await import('@app/services/profile');
  const { isLoggedIn, uid } = login();
  // The session decides first, and the store's uid counts only while it says the user is logged
  // in. Null means that there is no account to upload to.
  return (await sessionUserId()) ?? (isLoggedIn ? uid : null);
}

/**
 * Shows the new currency at once and uploads it afterwards. The old one comes back only if the
 * upload is refused for good. A missing rate ends the worker before anything has changed.
 */
export function* chooseCurrencyWorker({ code }: ReturnType<typeof chooseCurrency>): SagaIterator<void> {
  const previous = login().currency;
  if (!isSupportedCurrency(code) || code === previous.code) return;
  const rate: number | undefined = yield call(ensureRate, code);
  if (rate === undefined) {
    notify({ messageKey: 'toasts:currency.rateUnavailable' }, 'error');
    return;
  }
  clearPendingCurrency();
  // Number of this choice. It is compared after the upload to see whether another choice has been
  // made meanwhile.
  const choice = noteCurrencyChange();
  yield put(setCurrency({ ...currencyEntry(code), rate }));

  const userId: string | null = yield call(currentUser);
  if (!userId) return;
  // Must be read before writeCurrency, which sets a mark of its own.
  const hadPending = getPendingUpload(userId) !== null;
  const result: WriteResult = yield call(writeCurrency, userId, code);
  if (result === 'network' && !hasToldOfSync) {
    hasToldOfSync = true;
    notify({ messageKey: 'toasts:currency.willSync' }, 'info');
  }
  // With a later choice, or another currency on show, going back would undo something newer than
  // this upload.
  if (result !== 'definitive' || currencyChangeSeq() !== choice || login().currency.code !== code) return;
  yield put(setCurrency(previous));
  // The refused write replaced the mark of the previous code and then cleared it. If that code was
  // still waiting for its upload, it has to be marked again.
  if (hadPending && isSupportedCurrency(previous.code)) setPendingUpload(userId, previous.code);
  notify({ messageKey: 'toasts:currency.notSaved' }, 'error');
}

/**
 * Settles at sign-in which currency wins, the account's or the device's. An "upload" decision ends
 * after the write, while "adopt" takes over the account's code once a rate for it is known.
 */
export function* accountCurrencyWorker({
  userId,
  serverCode,
  mark,
}: ReturnType<typeof syncAccountCurrency>): SagaIterator<void> {
  const generation = ++accountGeneration;
  const { uid, currency } = login();
  // Serves twice: against mark it shows a change made before this worker ran, and further down one
  // made while the rate was loading.
  const seen = currencyChangeSeq();
  const decision = decideSignInCurrency({
    serverCode,
    deviceCode: currency.code,
    changedSinceLoad: seen !== mark,
    pending: getPendingUpload(userId) !== null,
  });
  clearPendingCurrency();
  clearOtherPendingUploads(userId);
  if (decision.kind === 'upload') yield call(writeCurrency, userId, decision.code);
  if (decision.kind !== 'adopt' || decision.code === currency.code) return;

  const rate: number | undefined = yield call(ensureRate, decision.code);
  const now = login();
  const hasChosen = currencyChangeSeq() !== seen || now.currency.code !== currency.code;
  // The store may still hold the uid from the start or already the one signing in. Any other uid,
  // or a newer generation, means that this result belongs to an account that has been left.
  const hasLeft = generation !== accountGeneration || (now.uid !== uid && now.uid !== userId);
  if (hasChosen || hasLeft) return;
  // Without a rate, prices could not be converted, so the code is only kept as pending for this
  // user.
  if (rate === undefined) setPendingCurrency(userId, decision.code);
  else yield put(setCurrency({ ...currencyEntry(decision.code), rate }));
}

/**
 * Uploads the currency shown now and not the code stored in the mark, which serves only as a sign
 * that something is waiting.
 */
export function* retryUploadWorker(): SagaIterator<void> {
  const { isLoggedIn, uid, currency } = login();
  if (!isLoggedIn || !uid || getPendingUpload(uid) === null) return;
  if (isSupportedCurrency(currency.code)) yield call(writeCurrency, uid, currency.code);
}

function onLogOutWorker(): void {
  // Makes an accountCurrencyWorker that is still waiting for a rate drop its result.
  accountGeneration++;
  clearPendingCurrency();
}

/** Tells the user once that prices are in dollars now, since their currency is no longer offered. */
function* tellOfReset(): SagaIterator<void> {
  if (!login().currencyResetNotice) return;
  yield call(() => new Promise<void>(afterOnboarding));
  notify({ messageKey: 'toasts:currency.unsupportedReset' }, 'info', { long: true });
  // Cleared only after the notice, so the flag remains set while onboarding is still going on.
  yield put(clearCurrencyResetNotice());
}

export function* currencyRootSaga(): SagaIterator<void> {
  // A newer choice cancels the older worker but not its upload, which is a plain promise. The
  // queue still sends both in order.
  yield takeLatest(CHOOSE_CURRENCY_SAGA, safeWorker(chooseCurrencyWorker));
  yield takeEvery(ACCOUNT_CURRENCY_SYNC_SAGA, safeWorker(accountCurrencyWorker));
  // Further retry requests are ignored while one is running, so the same code is not queued twice
  // by them.
  yield takeLeading(RETRY_CURRENCY_UPLOAD_SAGA, safeWorker(retryUploadWorker));
  yield takeEvery(LOG_OUT, onLogOutWorker);
  // Comes last because it blocks until onboarding is over. Any watcher placed after it would miss
  // the actions sent before then.
  yield call(tellOfReset);
}
