/** The bar's height above the system's own area at the lower edge. Whatever lies under it keeps this much clear. */
export const TAB_BAR_HEIGHT = 60;

/** The movement with which the bar hides and returns, and with it everything that stands on the bar. */
export const TAB_BAR_SLIDE_SPRING = { damping: 28, stiffness: 320, mass: 1, clamp: true } as const;
