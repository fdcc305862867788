/** Where cards are sold. */
import type { Translate } from '@app/lib/i18n';

export const SALE_VENUES = [
  'ebay',
  'tcgplayer',
  'cardmarket',
  'whatnot',
  'facebook',
  'in_person',
  'other',
] as const;
export type SaleVenue = (typeof SALE_VENUES)[number];

/** Names that read the same in every language. */
export const VENUE_BRAND: Readonly<Partial<Record<SaleVenue, string>>> = {
  ebay: 'eBay',
  tcgplayer: 'TCGplayer',
  cardmarket: 'Cardmarket',
  whatnot: 'Whatnot',
  facebook: 'Facebook Marketplace',
};

export const isSaleVenue = (value: unknown): value is SaleVenue => SALE_VENUES.includes(value as SaleVenue);

/**
 * The choice that a stored venue stands for. Newer versions on other devices may store venues that this one doesn't
 * know.
 */
export function venueOf(stored: string | null): SaleVenue | null {
  if (!stored) return null;
  return isSaleVenue(stored) ? stored : 'other';
}

export const venueLabel = (code: SaleVenue, translate: Translate): string =>
  VENUE_BRAND[code] ?? translate(`components.sale.venue.${code === 'in_person' ? 'in_person' : 'other'}`);
