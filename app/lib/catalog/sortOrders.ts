/** The orders that a card list can have. */
export const CARD_SORT_ORDERS = [
  'nameasc',
  'namedesc',
  'cardasc',
  'carddesc',
  'dexasc',
  'dexdesc',
  'priceasc',
  'pricedesc',
  'rarityasc',
  'raritydesc',
  'dateasc',
  'datedesc',
  'collecteddesc',
  'collectedasc',
  'watcheddesc',
  'watchedasc',
  'relevance',
] as const;
export type CardSortOrder = (typeof CARD_SORT_ORDERS)[number];

/** The list comes in an order of its own, which stays. */
export const RELEVANCE_ORDER: CardSortOrder = 'relevance';

/** The orders by what other collectors do, with the figure that each ranks by. */
export const COMMUNITY_SORTS: Readonly<Partial<Record<string, 'owners' | 'watchers'>>> = {
  collecteddesc: 'owners',
  collectedasc: 'owners',
  watcheddesc: 'watchers',
  watchedasc: 'watchers',
};

/** Sealed products have neither number nor rarity. */
export const SEALED_SORT_ORDERS: readonly CardSortOrder[] = [
  'nameasc',
  'namedesc',
  'priceasc',
  'pricedesc',
  'collecteddesc',
  'collectedasc',
  'watcheddesc',
  'watchedasc',
];
export const SEALED_SORT_DEFAULT: CardSortOrder = 'pricedesc';

export const toSealedSortOrder = (order: string | null | undefined): CardSortOrder =>
  SEALED_SORT_ORDERS.find((allowed) => allowed === order) ?? SEALED_SORT_DEFAULT;
