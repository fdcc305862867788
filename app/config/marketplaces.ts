/** Where TCGplayer keeps the pictures of its products, in several sizes each. */
export const TCGPLAYER_PICTURE_HOST = 'tcgplayer-cdn.tcgplayer.com';

/** Affiliate ids, by which the marketplaces know that a visitor comes from the app. */
export const EBAY_CAMPAIGN_ID = '0000000000';
export const TCGPLAYER_AFFILIATE_PREFIX = 'https://partner.tcgplayer.com/c/0/0/0?u=';

export const TCGPLAYER_PRODUCT_PAGE = 'https://www.tcgplayer.com/product/';
export const WHATNOT_INVITE_URL = 'https://www.whatnot.com/invite/varnelle';

export interface EbaySite {
  host: string;
  rotationId: string;
  siteId: number;
}

const site = (host: string, rotationId: string, siteId: number): EbaySite => ({ host, rotationId, siteId });

/** The sites by the country that each is for. */
export const EBAY_SITES = {
  US: site('www.ebay.com', '711-53200-19255-0', 0),
  GB: site('www.ebay.co.uk', '710-53481-19255-0', 3),
  DE: site('www.ebay.de', '707-53477-19255-0', 77),
  FR: site('www.ebay.fr', '709-53476-19255-0', 71),
  IT: site('www.ebay.it', '724-53478-19255-0', 101),
  ES: site('www.ebay.es', '1185-53479-19255-0', 186),
  NL: site('www.ebay.nl', '1346-53482-19255-0', 146),
  BE: site('www.benl.ebay.be', '1553-53471-19255-0', 123),
  AT: site('www.ebay.at', '5221-53469-19255-0', 16),
  CH: site('www.ebay.ch', '5222-53480-19255-0', 193),
  IE: site('www.ebay.ie', '5282-53468-19255-0', 205),
  PL: site('www.ebay.pl', '4908-226936-19255-0', 212),
  AU: site('www.ebay.com.au', '705-53470-19255-0', 15),
  CA: site('www.ebay.ca', '706-53473-19255-0', 2),
} as const satisfies Record<string, EbaySite>;
