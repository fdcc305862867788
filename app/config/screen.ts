/** In CSS pixels: a screen whose shorter side is shorter is a phone's, and stays upright. */
export const PORTRAIT_LOCK_MAX_SHORT_SIDE_DP = 600;
