/**
 * Builds the plain actions that record how the user deals with review prompts.
 */
export const setHasRated = () => ({ type: 'SET_HAS_RATED' as const });

export const setReviewOptOut = () => ({ type: 'SET_REVIEW_OPT_OUT' as const });

/**
 * The clock is read here, so that reducers can stay pure.
 */
export const updateLastDismissedAt = () => ({
  type: 'UPDATE_LAST_DISMISSED_AT' as const,
  payload: Date.now(),
});

export const incrementPromptCount = () => ({ type: 'INCREMENT_PROMPT_COUNT' as const });
