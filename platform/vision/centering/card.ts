/** The measured card, in millimetres. */
export const CARD_W = 63;
export const CARD_H = 88;

/** Whatever is told of each side comes in this order. */
export const SIDES = ['top', 'right', 'bottom', 'left'] as const;
export type Side = (typeof SIDES)[number];

export const isHorizontal = (side: Side): boolean => side === 'top' || side === 'bottom';
/** Of the side's lines. */
export const lineLength = (side: Side): number => (isHorizontal(side) ? CARD_W : CARD_H);
