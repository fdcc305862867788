/*
 * Builds plain action objects for short-lived interface state, such as dialogs, connection flags
 * and the review prompt. The `as const` on each type keeps it a literal, so a union of these
 * actions can be told apart by type. Nothing here touches the store: an action has an effect only
 * once it is dispatched. Two creators do more than wrap their arguments: one stamps the current
 * time, the other drops the account id unless a first list is pending.
 */
import type { GlobalDialogRequest, ReviewTrigger, V3ImportState } from '@app/store/slices/temp';

/** Null closes the dialog. */
export const setGlobalDialog = (data: GlobalDialogRequest | null) => ({
  type: 'SET_GLOBAL_DIALOG' as const,
  data,
});

/**
 * Left out, the flag travels as undefined and not as false, so a handler can tell the two apart.
 */
export const setPausedScanner = (paused?: boolean) => ({ type: 'SET_PAUSED_SCANNER' as const, paused });

/** Without a value it toggles. */
export const toggleExportModalVisible = (value?: boolean) => ({
  type: 'TOGGLE_EXPORT_MODAL_VISIBLE' as const,
  value,
});

/** Asks for the review prompt after something went well. Whether it opens is decided later. */
export const requestReviewPromptCheck = (trigger?: ReviewTrigger) => ({
  type: 'REQUEST_REVIEW_PROMPT_CHECK' as const,
  payload: Date.now(),
  trigger,
});

export const clearReviewPromptRequestedAt = () => ({ type: 'CLEAR_REVIEW_PROMPT_REQUESTED_AT' as const });

export const setOffline = (offline: boolean) => ({ type: 'SET_OFFLINE' as const, offline });

export const setSyncing = (syncing: boolean) => ({ type: 'SET_SYNCING' as const, syncing });

/** Whether the account is still to get its first list. */
export const setFirstListPending = (pending: boolean, uid: string | null = null) => ({
  type: 'SET_FIRST_LIST_PENDING' as const,
  pending,
  uid: pending ? uid : null,
});

export const showWatchlistPicker = (itemId: string) => ({ type: 'SHOW_WATCHLIST_PICKER' as const, itemId });

export const hideWatchlistPicker = () => ({ type: 'HIDE_WATCHLIST_PICKER' as const });

/**
 * A caller passes just the fields it wants to change.
 */
export const setV3Import = (patch: Partial<V3ImportState>) => ({ type: 'SET_V3_IMPORT' as const, patch });

export const retryV3Import = () => ({ type: 'V3_IMPORT_RETRY_SAGA' as const });

export const continueV3ImportLater = () => ({ type: 'V3_IMPORT_CONTINUE_SAGA' as const });

export const setReviewPromptVisible = (payload: boolean) => ({
  type: 'SET_REVIEW_PROMPT_VISIBLE' as const,
  payload,
});

export const setAnnouncementVisible = (payload: boolean) => ({
  type: 'SET_ANNOUNCEMENT_VISIBLE' as const,
  payload,
});
