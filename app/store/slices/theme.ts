import type { setIsDarkTheme } from '@app/actions/themeActions';
import { createReducer } from '../createReducer';

interface ThemeState {
  readonly isDark: boolean;
  /** Dark or light as the device is. */
  readonly useSystemSettings: boolean;
  /** The part of the card screen that tells about the card is open. */
  readonly aboutExpanded: boolean;
}

export const initialState: ThemeState = { isDark: false, useSystemSettings: true, aboutExpanded: true };

export const themeReducer = createReducer(initialState, {
  TOGGLE_THEME: (state, { isDark }: ReturnType<typeof setIsDarkTheme>) =>
    isDark === state.isDark ? state : { ...state, isDark },
  TOGGLE_USE_SYSTEM_SETTINGS: (state) => ({ ...state, useSystemSettings: !state.useSystemSettings }),
  TOGGLE_ABOUT_EXPANDED: (state) => ({ ...state, aboutExpanded: !state.aboutExpanded }),
});
