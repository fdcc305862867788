/** Statistics of the user's cards of one Pokémon, in one region's catalogue. */
import { formatSetNameWithYear } from '@app/lib/catalog/browsing/setDates';
import type { CatalogItem } from '@app/lib/catalog/queries';
import { getRarityData, rarityDataList, type RarityBucket } from '@app/lib/catalog/rarity';
import { REGIONS, type Region } from '@app/lib/catalog/regions';
import type { VariantCode } from '@app/lib/catalog/variantTypes';
import type { DisplayCurrency } from '@app/lib/currency';
import { convertUsd } from '@app/lib/i18n';
import { itemPriceInput } from '@app/lib/prices/itemPrices';
import type { CollectionRow } from '@app/lib/userData/records';
import type { OwnedMap } from '@app/lib/userData/changes';
import { rowUnitValueUsd } from '@app/lib/userData/valuation';

/**
 * One line of a ranking. Among the owned cards there is a line for each printing, so one card can
 * appear several times; among the available ones a card has a single line without a variant.
 */
export interface TopCardEntry {
  cardId: string;
  /** The printing that the user owns. */
  variant?: VariantCode;
  /** In the display currency. */
  value: number | null;
  card: CatalogItem;
  setName: string;
}

export interface RarityBreakdownEntry extends Pick<RarityBucket, 'id' | 'label' | 'image' | 'imageScale'> {
  total: number;
  collected: number;
}

export interface SetCoverageEntry {
  setId: number;
  setName: string;
  totalForPokemon: number;
  collectedForPokemon: number;
}

export interface PokemonRegionStats {
  totalCards: number;
  /** Each card counts once, however many copies there are. */
  collectedCards: number;
  /**
   * The sum of the totals in the owned map, so three copies of one card add 3 here but 1 to
   * collectedCards.
   */
  totalCopies: number;
  /** 0 to 100, not rounded. */
  completionPct: number;
  /** In the display currency. */
  collectionValue: number | null;
  /**
   * Both rankings run from the dearest down and stop at MOST_TOP_CARDS.
   */
  topOwned: readonly TopCardEntry[];
  topAvailable: readonly TopCardEntry[];
  rarityBreakdown: readonly RarityBreakdownEntry[];
  /** The newest sets first. */
  setCoverage: readonly SetCoverageEntry[];
  setsAppeared: number;
  setsWithCollection: number;
  /**
   * A set enters the tally with its first card, so its total is at least 1 and none counts as full
   * by being empty.
   */
  setsFullyCollected: number;
}

export type RegionStats = Readonly<Record<Region, PokemonRegionStats>>;

const MOST_TOP_CARDS = 10;

/**
 * Keeps the dollar price for sorting, because the converted value may be null. It is taken off
 * again before the entries are returned.
 */
interface Ranked extends TopCardEntry {
  usd: number;
}

/**
 * Without a name the set's id stands in as text, and without either the result is empty.
 */
const setNameOf = (card: CatalogItem): string =>
  card.setName
    ? formatSetNameWithYear({ name: card.setName, releaseDate: card.setReleaseDate, setType: card.setType })
    : String(card.setId ?? '');

/**
 * A missing or unreadable date parses to NaN, which would upset the sort; as 0 it puts the set
 * behind those released after 1970.
 */
const releasedAt = ({ setReleaseDate }: CatalogItem): number => Date.parse(setReleaseDate ?? '') || 0;

/**
 * An empty whole gives 0 instead of NaN; 3 of 12 gives 25.
 */
export const percent = (part: number, whole: number): number => (whole ? (part / whole) * 100 : 0);

/**
 * Goes through the cards once, filling the rankings, the tallies by rarity and set, and the sums,
 * and shapes the result afterwards. Amounts stay in dollars during the pass and the total is
 * converted once at the end. The owned map and the rows are both looked up by the card's id as
 * text.
 */
export function computeRegionStats(
  cards: readonly CatalogItem[],
  owned: OwnedMap,
  rowsByItem: ReadonlyMap<string, readonly CollectionRow[]>,
  currency: DisplayCurrency | null | undefined,
  toUsd: (amount: number, currency: string | null) => number | null,
): PokemonRegionStats {
  const topOwned: Ranked[] = [];
  const topAvailable: Ranked[] = [];
  const rarities = new Map<string, { total: number; collected: number }>();
  const sets = new Map<number, { card: CatalogItem; total: number; collected: number }>();
  let collectedCards = 0;
  let totalCopies = 0;
  let valueUsd = 0;

  for (const card of cards) {
    const cardId = String(card.id);
    const copies = owned.get(cardId);
    // Being in the owned map is what counts, whatever the total says.
    const isCollected = copies !== undefined;
    collectedCards += Number(isCollected);
    totalCopies += copies?.total ?? 0;

    const ranked = (usd: number, variant?: VariantCode): Ranked => ({
      cardId,
      ...(variant && { variant }),
      value: convertUsd(usd, currency),
      card,
      setName: setNameOf(card),
      usd,
    });
    for (const variant of Object.keys(copies?.variants ?? {})) {
      // A card without printings has one price, which is that of its copies.
      const usd = card.variants.length ? card.prices[variant] : card.headline;
      // A printing without a finite price stays out of the ranking, though its card still counts
      // as collected.
      if (Number.isFinite(usd)) topOwned.push(ranked(usd!, variant));
    }
    // The collection's value comes from the user's rows, not from the ranking: each row's unit
    // value times its quantity. A row that can't be valued adds 0, so the sum may be lower than
    // the collection is worth.
    for (const row of rowsByItem.get(cardId) ?? [])
      valueUsd += (rowUnitValueUsd(row, itemPriceInput(card, row.variant), toUsd) ?? 0) * row.quantity;
    if (Number.isFinite(card.headline)) topAvailable.push(ranked(card.headline!));

    // One tally for both maps. The extra fields are used only when a key is new, so the first card
    // met in a set goes on to supply that set's name and release date.
    const count = <Key>(
      counts: Map<Key, { total: number; collected: number }>,
      key: Key,
      fresh: object = {},
    ) => {
      const known = counts.get(key) ?? { ...fresh, total: 0, collected: 0 };
      counts.set(key, known);
      known.total += 1;
      known.collected += Number(isCollected);
    };
    // A card whose rarity isn't recognised is tallied under "NA".
    count(rarities, getRarityData(card.rarity)?.id ?? 'NA');
    if (card.setId !== null)
      count(sets as Map<number, { total: number; collected: number }>, card.setId, { card });
  }

  // Sets with the same release date keep the order in which their first cards came.
  const setCoverage = [...sets]
    .sort(([, a], [, b]) => releasedAt(b.card) - releasedAt(a.card))
    .map(([setId, { card, total, collected }]) => ({
      setId,
      setName: setNameOf(card),
      totalForPokemon: total,
      collectedForPokemon: collected,
    }));
  return {
    totalCards: cards.length,
    collectedCards,
    totalCopies,
    completionPct: percent(collectedCards, cards.length),
    collectionValue: convertUsd(valueUsd, currency),
    topOwned: dearest(topOwned),
    topAvailable: dearest(topAvailable),
    rarityBreakdown: rarityDataList.flatMap(({ id, label, image, imageScale }) => {
      // The breakdown follows the order of rarityDataList and leaves out rarities that no card
      // here has.
      const counts = rarities.get(id);
      return counts ? [{ id, label, image, imageScale, ...counts }] : [];
    }),
    setCoverage,
    setsAppeared: setCoverage.length,
    setsWithCollection: setCoverage.filter(({ collectedForPokemon }) => collectedForPokemon > 0).length,
    setsFullyCollected: setCoverage.filter(
      ({ collectedForPokemon, totalForPokemon }) => collectedForPokemon >= totalForPokemon,
    ).length,
  };
}

/**
 * Sorts a copy by dollars, cuts it to the limit and drops the usd field, so that callers get plain
 * entries.
 */
const dearest = (cards: readonly Ranked[]): TopCardEntry[] =>
  cards
    .toSorted((a, b) => b.usd - a.usd)
    .slice(0, MOST_TOP_CARDS)
    .map(({ usd: _, ...card }) => card);

/** The region that was chosen last, or else the first that has anything to show. */
export const pickRegionWithData = (
  regions: RegionStats,
  preferred: Region,
  hasData: (stats: PokemonRegionStats) => boolean,
): Region =>
  hasData(regions[preferred]) ? preferred : (REGIONS.find((region) => hasData(regions[region])) ?? preferred);
