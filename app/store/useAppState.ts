import { useDispatch, useSelector } from 'react-redux';
import type { AppStore, AppState } from './handle';

/** Renders the component when the selected value has become another. */
export const useAppState = useSelector.withTypes<AppState>();

export const useAppDispatch = useDispatch.withTypes<AppStore['dispatch']>();
