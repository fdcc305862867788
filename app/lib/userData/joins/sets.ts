/** How far the user has come with the sets. */
import type { Value } from '@platform/sqlite';
import { pickPrice, priceColumn } from '@app/lib/catalog/categories';
import { asCategory, strings } from '@app/lib/catalog/queries';
import { getRarityData } from '@app/lib/catalog/rarity';
import type { CategoryId } from '@app/lib/catalog/regions';
import { collectionVariantCodes, sortVariantCodes } from '@app/lib/catalog/variantTypes';
import { selectList } from './columns';
import { windowPctsOf, WINDOWS, type WindowRow } from './itemFields';
import { runJoin } from './run';
import type { WindowPcts } from './types';

export interface SetCompletionRow {
  setId: number;
  categoryId: CategoryId;
  /**
   * Different cards, not copies: a card held three times counts once.
   */
  owned: number;
  total: number;
  missing: number;
  /** The cost of the missing cards that have a price. */
  costToCompleteUsd: number;
  missingUnpriced: number;
}

/**
 * One card of a set; a card has one row however many printings or copies there are.
 */
export interface SetCardRow {
  itemId: number;
  number: string | null;
  rarityBucket: string;
  headlineUsd: number | null;
  pct: WindowPcts;
  /** The card's printings, in printing order. */
  printings: { code: string; usd: number | null }[];
  ownedPrintings: string[];
  owned: boolean;
  watched: boolean;
}

type Scope = [condition: string, parameters: number[]];

/**
 * The condition goes into a subquery on `collection_items` that has no WHERE of its own. Its
 * parameter has to be passed at the place where the condition stands among the other placeholders.
 */
const ofList = (listId: string | null): Scope =>
  listId === null ? ['', []] : ['WHERE collection_id = ?', [Number(listId)]];

/** The sets of which the list, or any list, holds a card; null while there is no catalogue. */
export function fetchSetCompletion(
  listId: string | null,
  categoryId: CategoryId | null,
): Promise<SetCompletionRow[] | null> {
  const [scope, parameters] = ofList(listId);
  return runJoin<SetCompletionRow[] | null>(
    () => null,
    async (reader) => {
      // The unary plus keeps SQLite from using the index on the category, which would go through all its items.
      const owned = await reader.all<{ set_id: number; category_id: number; owned: number }>(
        `SELECT i.set_id, i.category_id, COUNT(*) AS owned
         FROM (SELECT DISTINCT item_id FROM main.collection_items ${scope}) o
         JOIN cat.items i ON i.id = o.item_id
         JOIN cat.sets s ON s.id = i.set_id AND s.active = 1
         WHERE i.product_type = 1 AND i.active = 1 AND i.set_id IS NOT NULL
           ${categoryId === null ? '' : 'AND +i.category_id = ?'}
         GROUP BY i.set_id`,
        categoryId === null ? parameters : [...parameters, categoryId],
      );
      // Without an owned card there is no set to report, which spares the second query.
      if (!owned.length) return [];
      // Both sources are summed, as the category chooses between them only in completionOf. SUM
      // skips nulls, and the sum of an `IS NULL` test counts the cards without that price.
      const missing = await reader.all<MissingOfSet>(
        `SELECT i.set_id, COUNT(*) AS missing,
           SUM(vs.tcgp_market) AS missing_tcgp, SUM(vs.pc_market) AS missing_pc,
           SUM(vs.tcgp_market IS NULL) AS missing_no_tcgp, SUM(vs.pc_market IS NULL) AS missing_no_pc
         FROM cat.items i LEFT JOIN cat.values_summary vs ON vs.item_id = i.id
         WHERE i.set_id IN (SELECT value FROM json_each(?)) AND i.product_type = 1 AND i.active = 1
           AND i.id NOT IN (SELECT item_id FROM main.collection_items ${scope})
         GROUP BY i.set_id`,
        [JSON.stringify(owned.map(({ set_id }) => set_id)), ...parameters],
      );
      // A complete set has no row here, so its lookup gives undefined, which completionOf reads as
      // nothing missing.
      const missingOf = new Map(missing.map((row) => [row.set_id, row]));
      return owned.map((row) => completionOf(row, missingOf.get(row.set_id)));
    },
  );
}

interface MissingOfSet {
  set_id: number;
  missing: number;
  missing_tcgp: number | null;
  missing_pc: number | null;
  missing_no_tcgp: number;
  missing_no_pc: number;
}

/**
 * With 1 card owned and 2 missing, of which one costs 2 and the other has no price, the total is
 * 3, the cost 2 and missingUnpriced 1.
 */
function completionOf(
  set: { set_id: number; category_id: number; owned: number },
  rest: MissingOfSet | undefined,
): SetCompletionRow {
  const categoryId = asCategory(set.category_id);
  const byPc = priceColumn(categoryId) === 'pc_market';
  const missing = rest?.missing ?? 0;
  return {
    setId: set.set_id,
    categoryId,
    owned: set.owned,
    total: set.owned + missing,
    missing,
    costToCompleteUsd: (byPc ? rest?.missing_pc : rest?.missing_tcgp) ?? 0,
    missingUnpriced: (byPc ? rest?.missing_no_pc : rest?.missing_no_tcgp) ?? 0,
  };
}

/** The ids of the set's cards that the list, or any list, lacks: the cheapest first, those without a price last. */
export function fetchMissingCards(setId: number, listId: string | null): Promise<string[] | null> {
  const [scope, parameters] = ofList(listId);
  return runJoin<string[] | null>(
    () => null,
    async (reader) => {
      const cards = await reader.all<
        Record<'id' | 'category_id' | 'tcgp' | 'pc', number | null> & { id: number }
      >(
        `SELECT i.id, i.category_id, vs.tcgp_market AS tcgp, vs.pc_market AS pc
         FROM cat.items i LEFT JOIN cat.values_summary vs ON vs.item_id = i.id
         WHERE i.set_id = ? AND i.product_type = 1 AND i.active = 1
           AND i.id NOT IN (SELECT item_id FROM main.collection_items ${scope})`,
        [setId, ...parameters],
      );
      // Cards without a price sort as Infinity. Equal prices are caught before subtracting,
      // because Infinity − Infinity is NaN and would break the order; ties go by id. Prices of 2
      // for card 6 and none for card 5 give `6`, `5`.
      return cards
        .map(({ id, category_id, tcgp, pc }) => ({
          id,
          price: pickPrice(asCategory(category_id), tcgp, pc) ?? Infinity,
        }))
        .sort((a, b) => (a.price === b.price ? a.id - b.id : a.price - b.price))
        .map(({ id }) => String(id));
    },
  );
}

interface RawSetCard extends WindowRow {
  id: number;
  category_id: number;
  number: string | null;
  rarity: string | null;
  variants: string | null;
  h_tcgp: number | null;
  h_pc: number | null;
  /**
   * JSON text with a [code, tcgp, pc] triple for each priced printing; `[]` when there are none.
   */
  vv: string;
  /**
   * JSON text of the distinct variant codes among the user's copies in all lists.
   */
  owned_codes: string;
  owned: number;
  watched: number;
}

/** The set's cards with their prices and the user's marks. */
export const fetchSetCards = (setId: number): Promise<SetCardRow[] | null> =>
  runJoin<SetCardRow[] | null>(
    () => null,
    async (reader) => {
      // Printings and owned codes are gathered in subqueries because joining them would repeat the
      // card for each match. EXISTS yields 1 or 0, which setCardOf turns into booleans.
      const cards = await reader.all<RawSetCard>(
        `SELECT i.id, i.category_id, i.number, i.rarity, i.variants,
           vs.tcgp_market AS h_tcgp, vs.pc_market AS h_pc, ${selectList(WINDOWS)},
           (SELECT json_group_array(json_array(vv.variant_code, vv.tcgp_market, vv.pc_market))
            FROM cat.values_variants vv WHERE vv.item_id = i.id) AS vv,
           (SELECT json_group_array(DISTINCT ci.variant)
            FROM main.collection_items ci WHERE ci.item_id = i.id) AS owned_codes,
           EXISTS (SELECT 1 FROM main.collection_items ci WHERE ci.item_id = i.id) AS owned,
           EXISTS (SELECT 1 FROM main.watchlist_items w WHERE w.item_id = i.id) AS watched
         FROM cat.items i LEFT JOIN cat.values_summary vs ON vs.item_id = i.id
         WHERE i.set_id = ? AND i.active = 1 AND i.product_type = 1 ORDER BY i.id`,
        [setId],
      );
      return cards.map(setCardOf);
    },
  );

function setCardOf(card: RawSetCard): SetCardRow {
  const categoryId = asCategory(card.category_id);
  const headlineUsd = pickPrice(categoryId, card.h_tcgp, card.h_pc);
  const variants = sortVariantCodes(strings(card.variants));
  // Each printing picks its price by the card's category, so a printing may map to null even
  // though it has a row.
  const prices = new Map(
    (JSON.parse(card.vv) as [code: string, tcgp: Value, pc: Value][]).map(([code, tcgp, pc]) => [
      code,
      pickPrice(categoryId, tcgp, pc),
    ]),
  );
  // A card with printings shows null for one without a price and doesn't borrow the headline
  // price, which may belong to another printing. The headline price stands in only when the card
  // lists no printings at all.
  return {
    itemId: card.id,
    number: card.number,
    rarityBucket: getRarityData(card.rarity).id,
    headlineUsd,
    pct: windowPctsOf(categoryId, card),
    printings: collectionVariantCodes({ variants }).map((code) => ({
      code,
      usd: variants.length ? (prices.get(code) ?? null) : headlineUsd,
    })),
    ownedPrintings: strings(card.owned_codes),
    owned: card.owned === 1,
    watched: card.watched === 1,
  };
}

/** Set id → how many of its cards any list holds. */
export const fetchSetCollectedCounts = (categoryId: CategoryId): Promise<ReadonlyMap<number, number>> =>
  runJoin<ReadonlyMap<number, number>>(
    () => new Map(),
    async (reader) => {
      // Looks at the card's own category and doesn't ask whether the set is active, so it can
      // count sets that fetchSetCompletion leaves out.
      const sets = await reader.all<{ set_id: number; n: number }>(
        `SELECT set_id, COUNT(*) AS n FROM cat.items
         WHERE id IN (SELECT DISTINCT item_id FROM main.collection_items) AND category_id = ?
           AND product_type = 1 AND active = 1 AND set_id IS NOT NULL
         GROUP BY set_id`,
        [categoryId],
      );
      return new Map(sets.map(({ set_id, n }) => [set_id, n]));
    },
  );
