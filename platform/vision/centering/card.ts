/** The measured card, in millimetres. */
export const CARD_W = 63;
export const CARD_H = 88;

/** The order of all lists that have an entry for each side. */
export const SIDES = ['top', 'right', 'bottom', 'left'] as const;
export type Side = (typeof SIDES)[number];

export const isHorizontal = (side: Side): boolean => side === 'top' || side === 'bottom';
/** The length in millimetres of a line along this side. */
export const lineLength = (side: Side): number => (isHorizontal(side) ? CARD_W : CARD_H);
