/** The content of the files that the app downloads whole. */
import type { HashSnapshot, ValuesSnapshot } from '@formats/cardData';
import { CROP_TOP_RATIO, FADE_RATIO } from '@formats/pictureHash';
import { composeCards, isListed, publishedCards, publishedSets } from '../cards/catalogue.ts';
import type { Corrections } from '../corrections.ts';
import { cardFace } from '../faces.ts';
import { marketIndex, setIndex } from '../marketIndexes.ts';
import { momentText } from '../moments.ts';
import { hashCard } from '../pictures/index.ts';
import type { Prices } from '../prices.ts';
import { CATEGORY_NAMES } from './categories.ts';
import type { Content, Contents, Request } from './downloads.ts';
import { catalogueWatermark, valuesWatermark } from './feed.ts';
import { itemRow, priceRows, printingTypes, setRow } from './rows.ts';
import { makeSnapshot, type TableRow } from './snapshot.ts';

/**
 * The outer call settles up to when the file is complete; the costly work waits until `write` is
 * iterated.
 */
type MakeContent = (request: Request, corrections: Corrections, prices: Prices) => Content;

/**
 * Items and prices have separate limits, and both are reported, so that a device can continue each
 * kind of update from the right moment.
 */
const catalogue: MakeContent = ({ category, now, edition, pace }, corrections, prices) => {
  const upTo = catalogueWatermark(now, edition, corrections);
  const valuesUpTo = valuesWatermark(now, corrections);
  return {
    upTo,
    valuesUpTo,
    async *write() {
      // The rows are generated on demand while the snapshot is made: first the category and
      // printing types, then each set followed by its cards and their prices.
      const rows = function* (): Iterable<TableRow> {
        const name = CATEGORY_NAMES[category];
        yield ['categories', { id: category, name, active: 1, updated_at: momentText(edition) }];
        for (const row of printingTypes()) yield ['variant_types', row];
        for (const set of publishedSets(category, upTo)) {
          yield ['sets', setRow(set, upTo)];
          for (const card of set.items()) {
            // A set can hold cards that are not listed at this moment, and their prices are left
            // out with them.
            if (!isListed(card, upTo)) continue;
            yield ['items', itemRow(card, corrections, upTo)];
            const priced = priceRows(card, prices, valuesUpTo);
            if (priced) yield ['values_summary', priced.summary];
            for (const row of priced?.printings ?? []) yield ['values_variants', row];
          }
        }
      };
      // Unlike the JSON files, the database is handed over as a single piece.
      yield await makeSnapshot(rows(), pace);
    },
  };
};

const values: MakeContent = ({ category, now, edition, pace }, corrections, prices) => {
  const upTo = valuesWatermark(now, corrections);
  return {
    upTo,
    async *write() {
      await composeCards(category, now, pace);
      const summary: string[] = [];
      const variants: string[] = [];
      // Which cards appear depends on the catalogue's watermark, but their prices reach up to
      // `upTo`, the watermark for values.
      for (const card of publishedCards(category, catalogueWatermark(now, edition, corrections))) {
        const rows = priceRows(card, prices, upTo);
        if (rows) summary.push(JSON.stringify(rows.summary));
        for (const row of rows?.printings ?? []) variants.push(JSON.stringify(row));
        // The loop has no other `await`, so without this rest it would hold up the server until
        // the last card.
        if (pace.due) await pace.rest();
      }
      yield* document({ categoryId: category } satisfies Partial<ValuesSnapshot>, { summary, variants });
    },
  };
};

const hashes: MakeContent = ({ category, now, edition, pace, replaced }, corrections) => {
  const upTo = catalogueWatermark(now, edition, corrections);
  return {
    upTo,
    async *write() {
      await composeCards(category, now, pace);
      // The replaced file is still on disk at this point, since it is removed only after a later
      // replacement.
      const old = await replaced();
      const entries = old ? (JSON.parse(old) as HashSnapshot).cards : [];
      // Finds the earlier hash of a card by its id without searching the list for each card.
      const known = new Map(entries.map((entry) => [entry.id, entry]));
      const cards: string[] = [];
      for (const card of publishedCards(category, upTo)) {
        if (card.sealed || !card.hasPicture) continue;
        // A known hash is taken over as it is, and only cards new to the file are computed. A
        // changed picture therefore needs a new edition, with which the old files are dropped.
        cards.push(JSON.stringify(known.get(card.id) ?? { id: card.id, ...hashCard(cardFace(card)) }));
        if (pace.due) await pace.rest();
      }
      const head = {
        categoryId: category,
        version: momentText(upTo),
        cropTopRatio: CROP_TOP_RATIO,
        fadeRatio: FADE_RATIO,
      };
      yield* document(head satisfies Partial<HashSnapshot>, { cards });
    },
  };
};

/** Writes an index in one step, since it is small. */
const index =
  (make: typeof marketIndex | typeof setIndex): MakeContent =>
  ({ category, now, pace }, corrections, prices) => ({
    upTo: valuesWatermark(now, corrections),
    async *write() {
      yield JSON.stringify(await make(category, now, prices, pace));
    },
  });

/**
 * Binds the shared corrections and prices, so that the builder of the files only has to pass its
 * request.
 */
export const contentsOf = (corrections: Corrections, prices: Prices): Contents => ({
  catalog: (request) => catalogue(request, corrections, prices),
  values: (request) => values(request, corrections, prices),
  hash: (request) => hashes(request, corrections, prices),
  'market-index': (request) => index(marketIndex)(request, corrections, prices),
  'set-index': (request) => index(setIndex)(request, corrections, prices),
});

/**
 * Writes a JSON document row by row, since its lists are too long to be serialised at once without blocking the server.
 */
function* document(head: object, lists: Record<string, string[]>): Iterable<string> {
  // Drops the closing brace so that the lists can follow: `{"categoryId":3}` becomes
  // `{"categoryId":3`, and then comes `,"summary":[`. The head needs at least one member, or the
  // comma would stand directly after the brace.
  yield JSON.stringify(head).slice(0, -1);
  for (const [name, rows] of Object.entries(lists)) {
    yield `,"${name}":[`;
    // 1200 rows are sent as three pieces, starting at 0, 500 and 1000; the second and third begin
    // with the comma that separates them from the piece before. An empty list sends none and
    // becomes `[]`.
    for (let at = 0; at < rows.length; at += 500)
      yield (at > 0 ? ',' : '') + rows.slice(at, at + 500).join(',');
    yield ']';
  }
  yield '}';
}
