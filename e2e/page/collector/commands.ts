// What a user may do with lists, copies, watchlists and sales, drawn at random from what the device shows.
import * as commands from '@app/actions/collectionActions';
import { deleteSale, editSale, returnSale, sellRow } from '@app/actions/saleActions';
import { CONDITIONS, type WatchVersion } from '@app/lib/userData/fields';
import {
  findPlainRow,
  getCardsRows,
  getEntries,
  getListRecords,
  getSales,
  getWatchlists,
} from '@app/lib/userData/reads';
import type { CollectionRow, RowWrite } from '@app/lib/userData/records';
import type { AppAction } from '@app/store/handle';
import { nextTempId } from '@app/store/sync/pending';
import { newClientId, plainRowWrite } from '@app/store/sync/collectionRows';
import type { Random } from '../../support/random';

/** Only a few items, so that the two devices often change the same one. */
export const ITEMS = Array.from({ length: 10 }, (_, place) => String(place + 1));
/**
 * Bounds lists and watchlists alike: once the device shows four of a kind, the commands that would
 * create another are given up and something else is drawn.
 */
const MOST_LISTS = 4;
const VARIANTS = ['n', 'h'];
const PSA_9 = { company: 'psa', name: 'MINT', number: 9 };

/** Thrown when the device has nothing that the drawn command could change. */
class NothingThere extends Error {}

/**
 * Turns random numbers into choices from what the device shows at that moment. The getters draw
 * anew at each access, so two reads of `draw.list` may give different lists; a command that needs
 * the same one twice has to hold it in a constant.
 */
class Draw {
  constructor(
    readonly random: Random,
    /** Uploaded pictures that no list uses yet. */
    readonly pictures: string[],
  ) {}

  /**
   * An empty choice throws, which makes `anyCommands` drop the half-built command and draw
   * another, so the callers need no checks of their own.
   */
  pick<Value>(values: readonly Value[]): Value {
    if (values.length === 0) throw new NothingThere();
    return values[this.random(values.length)]!;
  }

  /**
   * Keeps each value with a chance of one in three, in the given order. The result may be empty,
   * so a bulk command can go out with no items.
   */
  some<Value>(values: readonly Value[]): Value[] {
    return values.filter(() => this.random(3) === 0);
  }

  chance(percent: number): boolean {
    return this.random(100) < percent;
  }

  name(kind: string): string {
    return `${kind} ${this.random(1e6)}`;
  }

  get list(): string {
    return this.pick(lists());
  }

  get watchlist(): string {
    return this.pick(watchlists());
  }

  get item(): string {
    return this.pick(ITEMS);
  }

  /**
   * Each row is equally likely, whichever list holds it, so long lists are changed more often than
   * short ones.
   */
  get row(): CollectionRow {
    return this.pick(lists().flatMap((id) => [...getCardsRows(id).values()].flat()));
  }

  get sale(): string {
    return this.pick(getSales(null)).clientId;
  }

  get version(): WatchVersion {
    return {
      variant: this.chance(50) ? this.pick(VARIANTS) : null,
      grade: this.chance(20) ? PSA_9 : null,
    };
  }
}

const lists = () => getListRecords().map(({ id }) => id);
const watchlists = () => [...getWatchlists().keys()];

/** Keeps the number of lists or watchlists within bounds. */
const unlessMany = <Made>(ids: () => string[], make: () => Made): Made => {
  // Checked before `make` runs, since making a command may already take a picture or a temporary
  // id.
  if (ids().length >= MOST_LISTS) throw new NothingThere();
  return make();
};
const oneOfMany = (draw: Draw, ids: string[]): string => {
  // With three or more to choose from, at least two are left after a deletion, so later commands
  // still find a target.
  if (ids.length < 3) throw new NothingThere();
  return draw.pick(ids);
};

/**
 * A graded copy has a grade and a null condition, an ungraded one has a condition and no grade.
 * Spreading `false` adds nothing, so optional fields that weren't drawn are absent from the write
 * rather than null.
 */
function newRow(draw: Draw): RowWrite {
  const isGraded = draw.chance(20);
  return {
    clientId: newClientId(),
    itemId: draw.item,
    variant: draw.pick(VARIANTS),
    condition: isGraded ? null : draw.pick(CONDITIONS),
    quantity: 1 + draw.random(5),
    ...(isGraded && { grade: { ...PSA_9, cert: draw.chance(50) ? String(draw.random(1e6)) : null } }),
    ...(draw.chance(20) && { customValue: draw.random(100), customValueCurrency: 'USD' }),
    ...(draw.chance(20) && { purchasePrice: draw.random(9), purchasePriceCurrency: 'EUR' }),
  };
}

/**
 * Keeps the ids of an existing row and draws a quantity from 0 to 6, so zero is among the changes.
 * Notes are absent in 70% of the writes, null in 6% (20% of the other 30%) and new text in 24%.
 */
function rowChange(draw: Draw): AppAction {
  const { clientId, listId, itemId, variant, condition } = draw.row;
  const write = {
    ...{ clientId, itemId, condition, quantity: draw.random(7) },
    variant: draw.chance(10) ? draw.pick(VARIANTS) : variant,
    ...(draw.chance(30) && { notes: draw.chance(20) ? null : draw.name('Note') }),
    ...(draw.chance(30) && { language: draw.pick(['fr', 'de', null]) }),
  };
  return commands.editRows(listId, [write]);
}

/** "+" and "−" on the card's screen. */
function step(draw: Draw): AppAction {
  // Drawn once and used for both the lookup and the write, so that the count belongs to the row
  // that is written.
  const version = [draw.list, draw.item, 'n', null, null] as const;
  const count = findPlainRow(...version)?.quantity ?? 0;
  // Sends the resulting count, not the difference: from 2 it writes 3 or 1, and from 0 a "−"
  // writes 0 again.
  const write = plainRowWrite(...version, draw.chance(70) ? count + 1 : Math.max(0, count - 1));
  return commands.editRows(version[0], [{ ...write, isCountedOn: true }]);
}

function listEdit(draw: Draw): AppAction {
  const list = draw.pick(getListRecords());
  const name = draw.chance(70) ? draw.name('Edited') : list.name;
  // `pop` takes the picture out of the shared array, so no other list gets it. With none left it
  // gives undefined, and the list keeps its image.
  return commands.editList({ ...list, listId: list.id, name, image: draw.pictures.pop() ?? list.image });
}

function sale(draw: Draw): AppAction {
  // Held in a constant because the sale needs the id and the quantity of the same row.
  const row = draw.row;
  // Prices run from 0 to 124.75 in quarters, which binary floating point holds exactly.
  const terms = { soldPrice: draw.random(500) / 4, soldPriceCurrency: 'USD', soldDate: '2026-03-04' };
  // At most what the row holds: a quantity of 3 gives sales of 1, 2 or 3, so a sale can also take
  // the whole row.
  return sellRow({ ...terms, rowClientId: row.clientId, quantity: 1 + draw.random(row.quantity), fees: 1 });
}

const scanned = (draw: Draw) => ({
  one: { cardId: draw.item, variant: 'n', qty: 1 + draw.random(3) },
  two: { cardId: draw.item, grade: PSA_9 },
});

/** A sheet sends what was corrected along with the copies that come back. */
function correctedReturn(draw: Draw): AppAction[] {
  // Both commands must concern the same sale, and the edit goes first, while the sale has not been
  // returned yet.
  const clientId = draw.sale;
  return [editSale(clientId, { soldNote: draw.name('Returned') }), returnSale(clientId, draw.list)];
}

/** A watchlist that is made for the selected cards gets them at once. */
function watchlistFor(draw: Draw): AppAction[] {
  // Shared by both commands: the second one addresses the watchlist by the id that the first one
  // gives it.
  const tempId = nextTempId();
  return [
    commands.createWatchlist({ tempId, name: draw.name('Chosen'), makeDefault: draw.chance(30) }),
    commands.watchlistBulkAdd(tempId, draw.some(ITEMS)),
  ];
}

/** Every command that changes the collection, weighted by how often it is drawn. Some are several at once. */
const MIX: readonly [weight: number, make: (draw: Draw) => AppAction | AppAction[]][] = [
  [8, (draw) => unlessMany(lists, () => commands.createList({ name: draw.name('List') }))],
  [
    8,
    // The caller gives the new watchlist a temporary id and uses it at once.
    (draw) =>
      unlessMany(lists, () =>
        commands.createList({ id: nextTempId(), name: draw.name('List'), image: draw.pictures.pop() }),
      ),
  ],
  [8, listEdit],
  [2, (draw) => commands.removeCardsFromList(draw.list)],
  [4, (draw) => commands.removeList(oneOfMany(draw, lists()))],
  [25, (draw) => commands.editRows(draw.list, [newRow(draw), newRow(draw)])],
  [30, rowChange],
  [40, step],
  [
    10,
    (draw) => {
      const listId = draw.list;
      return commands.editRows(listId, [plainRowWrite(listId, draw.item, 'n', null, null, draw.random(6))]);
    },
  ],
  [
    6,
    (draw) => {
      // The first item makes sure that there is one at all. It may be drawn again by `some`, so
      // the same id can occur twice.
      const items = [draw.item, ...draw.some(ITEMS)];
      return commands.bulkAddToList(draw.list, items, ['primary'], 1 + draw.random(3));
    },
  ],
  [2, (draw) => unlessMany(lists, () => commands.bulkAddToNewList(draw.name('Bulk'), ITEMS, VARIANTS, 1))],
  [4, (draw) => commands.bulkRemoveFromList(draw.list, draw.some(ITEMS))],
  [8, (draw) => commands.bulkMoveToList(draw.list, draw.list, draw.some(ITEMS))],
  [4, (draw) => commands.addToListBulk2025(draw.list, scanned(draw))],

  [10, sale],
  [6, (draw) => editSale(draw.sale, { soldPrice: draw.random(90) })],
  [4, (draw) => returnSale(draw.sale, draw.list)],
  [2, correctedReturn],
  [3, (draw) => deleteSale(draw.sale)],

  [
    8,
    (draw) =>
      unlessMany(watchlists, () =>
        commands.createWatchlist({
          name: draw.name('Wanted'),
          makeDefault: draw.chance(40),
          isPrivate: draw.chance(30),
          addItemId: draw.chance(50) ? draw.item : undefined,
        }),
      ),
  ],
  [3, (draw) => unlessMany(watchlists, () => watchlistFor(draw))],
  [12, (draw) => commands.addToWatchlist(draw.watchlist, draw.item, true, draw.version)],
  [
    4,
    (draw) => {
      // The version is drawn inside the callback, so each entry gets its own.
      const entries = draw.some(ITEMS).map((itemId) => ({ itemId, ...draw.version }));
      return commands.addWatchlistEntries(draw.watchlist, entries);
    },
  ],
  [6, (draw) => commands.setWatchlistEntryVersion(...anEntry(draw), draw.version)],
  [4, (draw) => commands.removeWatchlistEntry(...anEntry(draw), true)],
  [3, (draw) => commands.removeFromWatchlist(draw.watchlist, draw.item)],
  [3, (draw) => commands.watchlistBulkAdd(draw.watchlist, draw.some(ITEMS))],
  [3, (draw) => commands.watchlistBulkRemove(draw.watchlist, draw.some(ITEMS))],
  [1, (draw) => commands.clearWatchlist(draw.watchlist)],
  [4, (draw) => commands.renameWatchlist(draw.watchlist, draw.name('Renamed'))],
  [3, (draw) => commands.setWatchlistPrivate(draw.watchlist, draw.chance(50))],
  [4, (draw) => commands.setDefaultWatchlist(draw.pick([...watchlists(), null]))],
  [3, (draw) => commands.deleteWatchlist(oneOfMany(draw, watchlists()))],
];

/**
 * Returns the pair in the order in which the entry commands take their first two arguments. If the
 * drawn watchlist is empty this throws, even if another one has entries.
 */
function anEntry(draw: Draw): [watchlistId: string, clientId: string] {
  const id = draw.watchlist;
  const entries = [...getEntries(id).values()].flatMap((versions) => Object.keys(versions));
  return [id, draw.pick(entries)];
}

const TOTAL = MIX.reduce((sum, [weight]) => sum + weight, 0);

/**
 * Only builds the commands; the caller dispatches them. The loop comes to an end because something
 * is possible in any state: without lists one can be created, and with a list `step` works.
 */
export function anyCommands(random: Random, pictures: string[]): AppAction[] {
  while (true) {
    // Subtracts the weights in turn until the place falls below zero. A place of 17 goes to 9, 1
    // and then -7, which selects the third command, `listEdit`. As the place is less than the
    // total, `find` can't miss.
    let place = random(TOTAL);
    const [, make] = MIX.find(([weight]) => (place -= weight) < 0)!;
    try {
      return [make(new Draw(random, pictures))].flat();
    } catch (error) {
      // Other errors are real failures and must not be hidden by another draw.
      if (!(error instanceof NothingThere)) throw error;
    }
  }
}
