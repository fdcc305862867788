import {
  CLEAR_CURRENCY_RESET_NOTICE,
  COLLECTION_LOADING,
  INCREMENT_STARTUP,
  INITIAL_ROUTE_NAME,
  LOGIN_REQUEST,
  LOG_OUT,
  SET_CURRENCY,
  SET_EXCHANGE_RATE,
  UPDATE_PHOTOURL,
  UPDATE_USERINFO,
  V3_MIGRATED_AT_SET,
  type collectionLoading,
  type LoginMethod,
  type recordLastLoginMethod,
  type requestLogin,
  type setCurrency,
  type setExchangeRate,
  type setV3MigratedAt,
  type TabName,
  TABS,
  type updatePhotoURL,
  type updateUserInfo,
} from '@app/actions/loginActions';
import { getLocaleCurrency, type DisplayCurrency } from '@app/lib/currency';
import { createReducer } from '../createReducer';

/** The account, and what belongs to this device whoever signs in. */
export interface LoginState {
  readonly isLoggedIn: boolean;
  readonly uid: string | null;
  readonly username: string;
  readonly email: string;
  /** Empty for no photo. */
  readonly photoURL: string;
  readonly creationTime: string | null;
  /** The tab that the app opens on. */
  readonly initialRouteName: TabName;
  readonly currency: DisplayCurrency;
  /** The user's currency is no longer offered, and they are still to be told. */
  readonly currencyResetNotice: boolean;
  readonly loginCount: number;
  readonly startupCount: number;
  readonly collectionLoading: boolean;
  /** Empty before the first sign-in. */
  readonly lastLoginMethod: LoginMethod | '';
  /** When the account's older collection was brought over. */
  readonly v3MigratedAt: string | null;
  /** The account never wants to be asked for a review. */
  readonly reviewHasOptedOut?: boolean;
}

export const initialState: LoginState = {
  isLoggedIn: false,
  uid: null,
  username: '',
  email: '',
  photoURL: '',
  creationTime: null,
  initialRouteName: TABS[0],
  currency: getLocaleCurrency(),
  currencyResetNotice: false,
  loginCount: 0,
  startupCount: 0,
  collectionLoading: false,
  lastLoginMethod: '',
  v3MigratedAt: null,
};

/**
 * Returns when the account's older collection was imported, after a sign-in. Without a new time the stored one is kept,
 * unless another user has signed in.
 */
export function nextV3MigratedAt(
  storedUid: string | null,
  storedTime: string | null,
  uid: string | null | undefined,
  time: string | null | undefined,
): string | null {
  return time ?? ((uid ?? null) === storedUid ? storedTime : null);
}

export const loginReducer = createReducer(initialState, {
  [LOGIN_REQUEST]: (state, account: ReturnType<typeof requestLogin>) => ({
    ...state,
    isLoggedIn: true,
    uid: account.uid ?? null,
    username: account.username,
    email: account.email ?? state.email,
    photoURL: account.photoURL ?? state.photoURL,
    creationTime: account.creationTime ?? null,
    reviewHasOptedOut: account.reviewHasOptedOut,
    v3MigratedAt: nextV3MigratedAt(state.uid, state.v3MigratedAt, account.uid, account.v3MigratedAt),
  }),
  RECORD_LOGIN_METHOD: (state, { method }: ReturnType<typeof recordLastLoginMethod>) =>
    method == null ? state : { ...state, lastLoginMethod: method },
  [UPDATE_USERINFO]: (state, { attribute, newData }: ReturnType<typeof updateUserInfo>) =>
    attribute === 'email' || attribute === 'username' ? { ...state, [attribute]: newData } : state,
  [UPDATE_PHOTOURL]: (state, { photoURL }: ReturnType<typeof updatePhotoURL>) => ({ ...state, photoURL }),
  [COLLECTION_LOADING]: (state, { data }: ReturnType<typeof collectionLoading>) => ({
    ...state,
    collectionLoading: data,
  }),
  [INITIAL_ROUTE_NAME]: (state, { initialRouteName }: { initialRouteName: TabName }) => ({
    ...state,
    initialRouteName,
  }),
  [INCREMENT_STARTUP]: (state) => ({ ...state, startupCount: state.startupCount + 1 }),
  [SET_CURRENCY]: (state, { data }: ReturnType<typeof setCurrency>) => ({ ...state, currency: data }),
  [SET_EXCHANGE_RATE]: (state, { rate }: ReturnType<typeof setExchangeRate>) => ({
    ...state,
    currency: { ...state.currency, rate },
  }),
  [CLEAR_CURRENCY_RESET_NOTICE]: (state) =>
    state.currencyResetNotice ? { ...state, currencyResetNotice: false } : state,
  [V3_MIGRATED_AT_SET]: (state, { uid, v3MigratedAt }: ReturnType<typeof setV3MigratedAt>) =>
    uid === state.uid ? { ...state, v3MigratedAt } : state,
  // Signing out keeps what belongs to the device.
  [LOG_OUT]: (state) => ({
    ...initialState,
    lastLoginMethod: state.lastLoginMethod,
    startupCount: state.startupCount ?? 0,
    initialRouteName: state.initialRouteName,
    reviewHasOptedOut: state.reviewHasOptedOut,
    currency: state.currency,
    currencyResetNotice: state.currencyResetNotice,
  }),
});
