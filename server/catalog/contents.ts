/** What stands in the files that the app downloads whole. */
import type { CategoryId, HashSnapshot, ValuesSnapshot } from '@formats/cardData';
import { CROP_TOP_RATIO, FADE_RATIO } from '@formats/pictureHash';
import { isListed } from './catalogue.ts';
import type { Corrections } from './corrections.ts';
import { cardFace } from './faces.ts';
import { catalogueWatermark, publishedCards, publishedSets, valuesWatermark } from './feed.ts';
import { momentText, type Moment } from './moments.ts';
import type { Pace } from './pace.ts';
import { hashCard } from './pictures/index.ts';
import type { Prices } from './prices.ts';
import { CATEGORY_NAMES, itemRow, priceRows, printingTypes, setRow } from './rows.ts';
import { makeSnapshot, type TableRow } from './snapshot.ts';

export interface Request {
  category: CategoryId;
  now: Moment;
  /** Since when this edition of the catalogue is out. */
  edition: Moment;
  /**
   * Supplies hand-made names and prices, and also moves the watermarks.
   */
  corrections: Corrections;
  prices: Prices;
  /**
   * Tells the long loops when to pause, and does the pausing.
   */
  pace: Pace;
  /** The hashes that an earlier file of this edition has. */
  hashes(): Promise<HashSnapshot['cards']>;
}

export interface Content {
  /** Up to when it holds all changes. */
  upTo: Moment;
  /** The same for the prices in a catalogue. */
  valuesUpTo?: Moment;
  write(): AsyncIterable<Uint8Array | string>;
}

/**
 * Fixes both watermarks at the call, while the rows are made only when `write` is iterated.
 * However late that happens, the rows answer to the moments that were announced.
 */
export function catalogueContent({ category, now, edition, corrections, prices, pace }: Request): Content {
  const upTo = catalogueWatermark(now, edition, corrections);
  const valuesUpTo = valuesWatermark(now, corrections);
  return {
    upTo,
    valuesUpTo,
    async *write() {
      const rows = function* (): Iterable<TableRow> {
        const name = CATEGORY_NAMES[category];
        yield ['categories', { id: category, name, active: 1, updated_at: momentText(edition) }];
        for (const row of printingTypes()) yield ['variant_types', row];
        for (const set of publishedSets(category, upTo)) {
          yield ['sets', setRow(set, upTo)];
          for (const card of set.items()) {
            // `items` also holds cards that appear after `upTo` or were removed by then, so each
            // one is checked against that moment.
            if (!isListed(card, upTo)) continue;
            yield ['items', itemRow(card, corrections, upTo)];
            // Prices go by their own watermark, which may differ from the one for names and sets.
            // A card without price rows still keeps its row in `items`.
            const priced = priceRows(card, prices, valuesUpTo);
            if (priced) yield ['values_summary', priced.summary];
            for (const row of priced?.printings ?? []) yield ['values_variants', row];
          }
        }
      };
      yield await makeSnapshot(rows(), pace);
    },
  };
}

export function valuesContent({ category, now, edition, corrections, prices, pace }: Request): Content {
  const upTo = valuesWatermark(now, corrections);
  return {
    upTo,
    async *write() {
      // One walk over the cards fills both lists, but the document holds them one after the other,
      // so both are collected before anything is yielded.
      const summary: string[] = [];
      const variants: string[] = [];
      for (const card of publishedCards(category, catalogueWatermark(now, edition, corrections))) {
        const rows = priceRows(card, prices, upTo);
        if (rows) summary.push(JSON.stringify(rows.summary));
        for (const row of rows?.printings ?? []) variants.push(JSON.stringify(row));
        // Nothing else in this loop awaits, so this is where other work of the process gets its
        // turn.
        if (pace.due) await pace.rest();
      }
      yield* document({ categoryId: category } satisfies Partial<ValuesSnapshot>, { summary, variants });
    },
  };
}

export function hashContent({ category, now, edition, corrections, pace, hashes }: Request): Content {
  const upTo = catalogueWatermark(now, edition, corrections);
  return {
    upTo,
    async *write() {
      const known = new Map((await hashes()).map((entry) => [entry.id, entry]));
      const cards: string[] = [];
      for (const card of publishedCards(category, upTo)) {
        if (card.sealed || !card.hasPicture) continue;
        // A known entry is taken over whole; only for the other cards is a face put together and
        // hashed.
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
}

/** A JSON document whose lists are too long to be turned into text at one go. */
function* document(head: object, lists: Record<string, string[]>): Iterable<string> {
  // Cuts off the closing brace, so `{"categoryId":3}` can go on with `,"summary":[`. The head
  // needs at least one field, or the text would begin with `{,`.
  yield JSON.stringify(head).slice(0, -1);
  for (const [name, rows] of Object.entries(lists)) {
    yield `,"${name}":[`;
    // Joins 500 rows at a time. With 1200 rows the pieces start at 0, 500 and 1000, and the last
    // two begin with the comma that separates them from the piece before. An empty list gives
    // `[]`.
    for (let at = 0; at < rows.length; at += 500)
      yield (at > 0 ? ',' : '') + rows.slice(at, at + 500).join(',');
    yield ']';
  }
  yield '}';
}
