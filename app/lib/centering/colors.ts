/** What is drawn on photographs keeps its colours in both schemes. */
import { BAND_BAD, BAND_GOOD, BAND_WARN, type Band } from './readout';

/**
 * The last two hex digits are the opacity: d9 is 217 of 255, about 85 %. The handles in the same
 * green and white are opaque.
 */
export const INNER_LINE = '#00e676d9';
export const OUTER_LINE = '#ffffffd9';
export const OUTER_LINE_DARK = '#000000d9';
export const INNER_HANDLE = '#00e676';
export const OUTER_HANDLE = '#ffffff';
export const OUTER_HANDLE_DARK = '#141414';
export const OUTER_HANDLE_DARK_RIM = '#ffffffcc';
export const HANDLE_RIM = '#000000cc';
export const LINE_HALO = '#000000b3';
export const AMBER = '#FFB300';

const QUALITY = { [BAND_BAD]: '#ff7a6b', [BAND_WARN]: '#ffa35c', [BAND_GOOD]: '#5de6a8', neutral: '#ffffff' };

/**
 * A falsy band gets the neutral white, so no band constant may be 0.
 */
export const bandColor = (band: Band): string => (band ? QUALITY[band] : QUALITY.neutral);
