export const SET_LANGUAGE = 'SET_LANGUAGE' as const;
export const SYNC_DEVICE_LANGUAGE = 'SYNC_DEVICE_LANGUAGE' as const;

export const setLanguage = (code: string) => ({ type: SET_LANGUAGE, data: code });

/** Null when the device speaks a language that the app doesn't. */
export const syncDeviceLanguage = (code: string | null) => ({ type: SYNC_DEVICE_LANGUAGE, data: code });
