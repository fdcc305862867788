import {
  SET_LANGUAGE,
  SYNC_DEVICE_LANGUAGE,
  type setLanguage,
  type syncDeviceLanguage,
} from '@app/actions/languageActions';
import { getDeviceLanguage, resolveDeviceLanguage } from '@app/lib/i18n';
import { createReducer } from '../createReducer';

interface I18nState {
  readonly language: string;
  /** Whether the language is settled, so that the app needn't ask for it. */
  readonly hasSelectedLanguage: boolean;
  /** The one the device had when last seen; null when the app doesn't speak it, absent when never looked at. */
  readonly deviceLanguage?: string | null;
}

const deviceLanguage = resolveDeviceLanguage();

export const initialState: I18nState = {
  language: getDeviceLanguage(),
  hasSelectedLanguage: deviceLanguage === 'en',
  deviceLanguage,
};

export const i18nReducer = createReducer(initialState, {
  [SET_LANGUAGE]: (state, { data }: ReturnType<typeof setLanguage>) => ({
    ...state,
    language: data,
    hasSelectedLanguage: true,
  }),
  // A user who gives the device another language wants the app to follow, even after choosing one here.
  [SYNC_DEVICE_LANGUAGE]: (state, { data }: ReturnType<typeof syncDeviceLanguage>) => {
    if (data === state.deviceLanguage) return state;
    if (state.deviceLanguage === undefined || data === null) return { ...state, deviceLanguage: data };
    return { ...state, deviceLanguage: data, language: data, hasSelectedLanguage: true };
  },
});
