/** A printing's code, such as "n", "h" or "rh". */
export type VariantCode = string;

/** A card's usual printing is the first of these that it has. */
export const PRIMARY_VARIANT_ORDER: readonly VariantCode[] = ['n', 'h', 'fi', 'fih'];

/** Printings whose names are too long for a badge. */
const SHORT_NAMES: Readonly<Record<string, string>> = {
  rh: 'Reverse',
  mh: 'Mirror',
  pb: 'Poké Ball',
  mb: 'Master Ball',
  fb: 'Friend Ball',
  es: 'Energy Symbol',
  tr: 'Team Rocket',
  lb: 'Love Ball',
  db: 'Dusk Ball',
  qb: 'Quick Ball',
};

export const shortPrintingName = (code: string): string | undefined =>
  Object.hasOwn(SHORT_NAMES, code) ? SHORT_NAMES[code] : undefined;
