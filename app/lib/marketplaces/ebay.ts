/**
 * Builds searches on eBay: its site for the user's country, the options that they last chose there, and the search
 * itself.
 */
import { EBAY_CAMPAIGN_ID, EBAY_SITES } from '@app/config/marketplaces';
import type { CatalogItem, CatalogSet } from '@app/lib/catalog/queries';
import type { VariantCode } from '@app/lib/catalog/variantTypes';
import { deviceLocales } from '@platform/locale';
import { liveValue, useLiveValue } from '@app/utils/liveValue';
import { storedChoice } from '@app/utils/storedChoice';
import { buildEbayKeywords } from './ebayKeywords';
import type { EbayGrade } from './ebayTerms';

type EbaySiteKey = keyof typeof EBAY_SITES;
export type EbayListing = 'active' | 'sold';
/**
 * "local" is kept as such and not as a country, so the choice follows the device when its region
 * changes.
 */
export type EbaySiteChoice = 'local' | 'us';

/** European countries without a site of their own. */
export const EBAY_EU_FALLBACK_REGIONS =
  'AD AL BA BG CY CZ DK EE FI GR HR HU IS LI LT LU LV MC MD ME MK MT NO PT RO RS SE SI SK SM UA VA XK'.split(
    ' ',
  );

const isSite = (region: string): region is EbaySiteKey => Object.hasOwn(EBAY_SITES, region);

/**
 * Upper and lower case are alike. A site of the country's own comes first, then AU for NZ, then DE
 * for the listed European countries; everything else, a missing region included, ends at US. So
 * "gb" gives GB and "PT" gives DE.
 */
export function localEbaySite(region: string | null | undefined): EbaySiteKey {
  const code = (region ?? '').toUpperCase();
  if (isSite(code)) return code;
  if (code === 'NZ') return 'AU';
  return EBAY_EU_FALLBACK_REGIONS.includes(code) ? 'DE' : 'US';
}

/** Such as "ebay.de". */
export const ebaySiteName = (site: EbaySiteKey): string =>
  EBAY_SITES[site].host.slice(EBAY_SITES[site].host.lastIndexOf('ebay'));

export const EBAY_LISTING_KEY = 'purchase.ebayListing';
export const EBAY_SITE_KEY = 'purchase.ebaySite';

/**
 * These guards decide which stored values count as a choice, so a new option must be added here as
 * well as to its type.
 */
const isEbayListing = (value: unknown): value is EbayListing => value === 'active' || value === 'sold';
const isEbaySiteChoice = (value: unknown): value is EbaySiteChoice => value === 'local' || value === 'us';

const listing = storedChoice(EBAY_LISTING_KEY, isEbayListing, 'active');
const siteChoice = storedChoice(EBAY_SITE_KEY, isEbaySiteChoice, 'local');
/** Not stored, since it is about the card at hand. */
const grade = liveValue<EbayGrade>('any');

export const useEbayListing = () => [useLiveValue(listing), listing.set] as const;
export const useEbayGrade = () => [useLiveValue(grade), grade.set] as const;

/**
 * Gives the local site even while the US one is chosen, so that a caller can offer both. Only the
 * first of the device's locales counts.
 */
export function useEbaySite() {
  const local = localEbaySite(deviceLocales()[0]?.region);
  const site: EbaySiteKey = useLiveValue(siteChoice) === 'us' ? 'US' : local;
  return { site, local, setChoice: siteChoice.set };
}

const CARDS = 183454;

/**
 * Item and set may be missing, in which case there is no search. A grade left out counts as "any",
 * and a site left out as US.
 */
interface Wanted {
  item: CatalogItem | null | undefined;
  set: CatalogSet | null | undefined;
  listing: EbayListing;
  grade?: EbayGrade;
  printing?: VariantCode | null;
  site?: EbaySiteKey;
}

/** The address of the search; null where there is nothing to search for. */
export function ebaySearch({ item, set, listing, grade, printing, site = 'US' }: Wanted): string | null {
  // Copes with a missing item or set by giving null. The check of the item below is still needed
  // for the compiler, which can't tell that from the keywords.
  const keywords = buildEbayKeywords(item, set, grade, printing);
  if (!item || keywords === null) return null;
  const { host, rotationId, siteId } = EBAY_SITES[site];
  // Only the keywords are free text, so they alone are encoded. Items of product type 2 are
  // searched for without the category, and "sold" adds four parameters that "active" goes without.
  // `customid` carries the kind of listing along. The order is fixed, and a test compares a
  // stretch of it.
  const parameters = [
    `_nkw=${encodeURIComponent(keywords)}`,
    ...(item.productType === 2 ? [] : [`_sacat=${CARDS}`]),
    ...(listing === 'sold' ? ['LH_Sold=1', 'LH_Complete=1', 'rt=nc', '_sop=13'] : []),
    'mkcid=1',
    `mkrid=${rotationId}`,
    `siteid=${siteId}`,
    `campid=${EBAY_CAMPAIGN_ID}`,
    `customid=${listing}`,
    'toolid=10001',
    'mkevt=1',
  ];
  return `https://${host}/sch/i.html?${parameters.join('&')}`;
}
