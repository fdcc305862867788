import type { GlobalDialogRequest, ReviewPromptTrigger, V3ImportState } from '@app/store/slices/temp';

/** Null closes it. */
export const setGlobalDialog = (data: GlobalDialogRequest | null) => ({ type: 'SET_GLOBAL_DIALOG', data });

export const setPausedScanner = (paused?: boolean) => ({ type: 'SET_PAUSED_SCANNER', paused });

/** Without a value it turns the other way. */
export const toggleExportModalVisible = (value?: boolean) => ({
  type: 'TOGGLE_EXPORT_MODAL_VISIBLE',
  value,
});

/** Something went well: a moment to ask for a review, perhaps. */
export const requestReviewPromptCheck = (trigger?: ReviewPromptTrigger) => ({
  type: 'REQUEST_REVIEW_PROMPT_CHECK',
  payload: Date.now(),
  trigger,
});

export const clearReviewPromptRequestedAt = () => ({ type: 'CLEAR_REVIEW_PROMPT_REQUESTED_AT' });

export const setOffline = (offline: boolean) => ({ type: 'SET_OFFLINE', offline });

export const setSyncing = (syncing: boolean) => ({ type: 'SET_SYNCING', syncing });

/** Whether the account is still to get its first list. */
export const setFirstListPending = (pending: boolean, uid: string | null = null) => ({
  type: 'SET_FIRST_LIST_PENDING',
  pending,
  uid: pending ? uid : null,
});

export const showWatchlistPicker = (itemId: string) => ({ type: 'SHOW_WATCHLIST_PICKER', itemId });

export const hideWatchlistPicker = () => ({ type: 'HIDE_WATCHLIST_PICKER' });

export const setV3Import = (patch: Partial<V3ImportState>) => ({ type: 'SET_V3_IMPORT', patch });

export const retryV3Import = () => ({ type: 'V3_IMPORT_RETRY_SAGA' });

export const continueV3ImportLater = () => ({ type: 'V3_IMPORT_CONTINUE_SAGA' });

export const setReviewPromptVisible = (payload: boolean) => ({ type: 'SET_REVIEW_PROMPT_VISIBLE', payload });

export const setAnnouncementVisible = (payload: boolean) => ({ type: 'SET_ANNOUNCEMENT_VISIBLE', payload });
