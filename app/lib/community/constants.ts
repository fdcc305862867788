/** The limits above which the app says anything about what collectors own and want. */

/** Rankings of a category with fewer owned items would only mirror chance. */
export const REGION_MIN_RANKED = 200;
/** The lowest ranks that are told: in a set, and of a set among all; never beyond the first quarter. */
export const IN_SET_RANK_MAX = 10;
export const SET_RANK_MAX = 20;
/** "Top 5 %" and so on: a place counts as the next of these. */
export const PCT_BUCKETS = [1, 2, 5, 10, 20, 25] as const;
export const CARD_PCT_MAX = 20;
export const SET_PCT_MAX = 25;
export const TRENDING_LABEL_TOP = 20;
export const STRIP_MIN = 5;
export const STRIP_LIMIT = 10;
export const WANTED_MIN = 10;
export const YOUR_TRENDING_TOP = 100;
export const HOT_IN_SET_CHIPS = 5;
/** Statistics of a week say little of this one for longer than three days. */
export const WEEKLY_STALE_MS = 259_200_000;
