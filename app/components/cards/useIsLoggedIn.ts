/*
 * Reads the login flag from the app state for components.
 */
import { useAppState } from '@app/store/useAppState';

export const useIsLoggedIn = (): boolean => useAppState((state) => state.loginReducer.isLoggedIn);
