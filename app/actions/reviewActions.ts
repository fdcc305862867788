export const setHasRated = () => ({ type: 'SET_HAS_RATED' });

export const setReviewOptOut = () => ({ type: 'SET_REVIEW_OPT_OUT' });

export const updateLastDismissedAt = () => ({ type: 'UPDATE_LAST_DISMISSED_AT', payload: Date.now() });

export const incrementPromptCount = () => ({ type: 'INCREMENT_PROMPT_COUNT' });
