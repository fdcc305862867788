import type { DisplayCurrency } from '@app/lib/currency';

export const LOGIN_REQUEST = 'LOGIN_REQUEST' as const;
export const UPDATE_PHOTOURL = 'UPDATE_PHOTOURL' as const;
export const INITIAL_ROUTE_NAME = 'INITIAL_ROUTE_NAME' as const;
export const LOG_OUT = 'LOG_OUT' as const;
export const INCREMENT_STARTUP = 'INCREMENT_STARTUP' as const;
export const SET_CURRENCY = 'SET_CURRENCY' as const;
export const SET_EXCHANGE_RATE = 'SET_EXCHANGE_RATE' as const;
export const CLEAR_CURRENCY_RESET_NOTICE = 'CLEAR_CURRENCY_RESET_NOTICE' as const;
export const CHOOSE_CURRENCY_SAGA = 'CHOOSE_CURRENCY_SAGA' as const;
export const ACCOUNT_CURRENCY_SYNC_SAGA = 'ACCOUNT_CURRENCY_SYNC_SAGA' as const;
export const RETRY_CURRENCY_UPLOAD_SAGA = 'RETRY_CURRENCY_UPLOAD_SAGA' as const;
export const UPDATE_USERINFO = 'UPDATE_USERINFO' as const;
export const COLLECTION_LOADING = 'COLLECTION_LOADING' as const;
export const V3_MIGRATED_AT_SET = 'V3_MIGRATED_AT_SET' as const;

export type LoginMethod = 'email' | 'google' | 'apple';

/** The first tab is the one that the app opens on unless the user chose another. */
export const TABS = ['SetsTab', 'SearchTab', 'ScanTab', 'FriendsTab', 'UserTab'] as const;
export type TabName = (typeof TABS)[number];

/** The account that signs in. Without an e-mail or a photo those known before stay. */
export type LoginPayload = Readonly<{
  uid?: string | null;
  username: string;
  email?: string | null;
  photoURL?: string | null;
  creationTime?: string | null;
  reviewHasOptedOut?: boolean;
  v3MigratedAt?: string | null;
  /** The same person's account in the app's older generation, and how far its data has come over. */
  firebaseUid?: string | null;
  v3MigrationStatus?: string | null;
}>;

export const requestLogin = (payload: LoginPayload) => ({ ...payload, type: LOGIN_REQUEST });

export const recordLastLoginMethod = (method?: LoginMethod | null) => ({
  type: 'RECORD_LOGIN_METHOD' as const,
  method,
});

export const updateUserInfo = (attribute: string, newData: string) => ({
  type: UPDATE_USERINFO,
  attribute,
  newData,
});

export const updatePhotoURL = (payload: { photoURL: string }) => ({ ...payload, type: UPDATE_PHOTOURL });

export const collectionLoading = (data: boolean) => ({ type: COLLECTION_LOADING, data });

export const incrementStartup = () => ({ type: INCREMENT_STARTUP });

export const initialRouteName = (payload: { initialRouteName: TabName }) => ({
  ...payload,
  type: INITIAL_ROUTE_NAME,
});

export const setCurrency = (data: DisplayCurrency) => ({ type: SET_CURRENCY, data });

export const setExchangeRate = (payload: { rate: number }) => ({ ...payload, type: SET_EXCHANGE_RATE });

export const chooseCurrency = (code: string) => ({ type: CHOOSE_CURRENCY_SAGA, code });

export const syncAccountCurrency = (userId: string, serverCode: string | null, mark: unknown) => ({
  type: ACCOUNT_CURRENCY_SYNC_SAGA,
  userId,
  serverCode,
  mark,
});

export const retryCurrencyUpload = () => ({ type: RETRY_CURRENCY_UPLOAD_SAGA });

export const clearCurrencyResetNotice = () => ({ type: CLEAR_CURRENCY_RESET_NOTICE });

/** When the account's older collection was brought over; it counts only while that account is signed in. */
export const setV3MigratedAt = (uid: string, v3MigratedAt: string | null) => ({
  type: V3_MIGRATED_AT_SET,
  uid,
  v3MigratedAt,
});

/**
 * Signs the user out. `sessionEnded` tells that the backend ended the session and not the user: changes that the
 * backend doesn't have yet stay on the device, for when they sign in again.
 */
export const logOut = ({ sessionEnded = false } = {}) => ({ type: LOG_OUT, sessionEnded });
