/** The dark line around everything solid. */
import { mix, tone, type Colour } from './colour';

export const INK = tone(0.2, 0.05, 290);
/** How far the ink reaches beyond a shape's outline. */
export const INK_WIDTH = 0.0042;

export const inkOf = (colour: Colour): Colour => mix(colour, INK, 0.72);
