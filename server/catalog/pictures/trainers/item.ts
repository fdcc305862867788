/*
 * Holds the signature that all thing drawings share, and material colours that stay the same
 * whatever the card's name.
 */
import type { Brush } from '../brush';
import type { Colour } from '../colour';

export type DrawItem = (brush: Brush, colour: Colour, trim: Colour) => void;

export const WOOD: Colour = [150, 100, 66];
export const STEEL: Colour = [176, 188, 206];
export const GOLD: Colour = [240, 192, 84];
export const PAPER: Colour = [246, 232, 200];
export const DARK: Colour = [50, 40, 70];
