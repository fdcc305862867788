/** The slices of the store. All but the transient one are stored on the device. */
import { cardScannerReducer, initialState as cardScanner } from './slices/cardScanner';
import { i18nReducer, initialState as i18n } from './slices/i18n';
import { listReducer, initialState as list } from './slices/list';
import { loginReducer, initialState as login } from './slices/login';
import { reviewReducer, initialState as review } from './slices/review';
import { tempReducer, initialState as temp } from './slices/temp';
import { themeReducer, initialState as theme } from './slices/theme';

export const rootReducers = {
  loginReducer,
  themeReducer,
  listReducer,
  tempReducer,
  cardScannerReducer,
  reviewReducer,
  i18nReducer,
};

export type Slices = {
  readonly [Name in keyof typeof rootReducers]: ReturnType<(typeof rootReducers)[Name]>;
};

/** The types of action that change a slice. */
export type SliceAction = NonNullable<(typeof rootReducers)[keyof typeof rootReducers]['handled']>;

export const initialStates: Slices = {
  loginReducer: login,
  themeReducer: theme,
  listReducer: list,
  tempReducer: temp,
  cardScannerReducer: cardScanner,
  reviewReducer: review,
  i18nReducer: i18n,
};

export type AppState = Slices & {
  /** Whether what was stored has been loaded. */
  readonly _persist: Readonly<{ version: number; rehydrated: boolean }>;
};
