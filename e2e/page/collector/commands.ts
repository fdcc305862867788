// What a user may do with lists, copies, watchlists and sales, drawn at random from what the device shows.
import * as commands from '@app/actions/collectionActions';
import { nextTempId } from '@app/store/sync/pending';
import { newClientId, plainRowWrite } from '@app/store/sync/rowChange';
import type { AppAction } from '@app/store/handle';
import { getEntries, getListRecords, getCardsRows, getSales, getWatchlists } from '@app/lib/userData/reads';
import type { CollectionRow, RowWrite } from '@app/lib/userData/records';
import { CONDITIONS, type WatchVersion } from '@app/lib/userData/fields';
import type { Random } from '../../random';

export const ITEMS = Array.from({ length: 12 }, (_, place) => String(place + 1));
const VARIANTS = ['n', 'h'];
const PSA_9 = { company: 'psa', name: 'MINT', number: 9 };

interface Draw {
  /** Uploaded, and shown by no list yet. */
  pictures: string[];
  random: Random;
  pick<Value>(values: readonly Value[]): Value;
  some<Value>(values: readonly Value[]): Value[];
  chance(percent: number): boolean;
}

const drawFrom = (random: Random, pictures: string[]): Draw => ({
  pictures,
  random,
  pick: (values) => values[random(values.length)]!,
  some: (values) => values.filter(() => random(3) === 0),
  chance: (percent) => random(100) < percent,
});

const listIds = () => getListRecords().map(({ id }) => id);
const watchlistIds = () => [...getWatchlists().keys()];
const rowsOf = (listId: string): CollectionRow[] => [...getCardsRows(listId).values()].flat();
const allRows = () => listIds().flatMap(rowsOf);
const entriesOf = (id: string) => [...getEntries(id).values()].flatMap((versions) => Object.values(versions));

const version = ({ pick, chance }: Draw): WatchVersion => ({
  variant: chance(50) ? pick(VARIANTS) : null,
  grade: chance(20) ? PSA_9 : null,
});

function newRow({ random, pick, chance }: Draw): RowWrite {
  const isGraded = chance(20);
  return {
    clientId: newClientId(),
    itemId: pick(ITEMS),
    variant: pick(VARIANTS),
    condition: isGraded ? null : pick(CONDITIONS),
    quantity: 1 + random(5),
    ...(isGraded && { grade: { ...PSA_9, cert: chance(50) ? String(random(1e6)) : null } }),
    ...(chance(20) && { customValue: random(100), customValueCurrency: 'USD' }),
    ...(chance(20) && {
      purchasePrice: random(100),
      purchasePriceCurrency: 'EUR',
      purchaseDate: '2026-02-03',
    }),
  };
}

const changedRow = (row: CollectionRow, { random, pick, chance }: Draw): RowWrite => ({
  clientId: row.clientId,
  itemId: row.itemId,
  variant: chance(10) ? pick(VARIANTS) : row.variant,
  condition: row.condition,
  quantity: random(7),
  ...(chance(30) && { notes: chance(20) ? null : `note ${random(1000)}` }),
  ...(chance(10) && { language: pick(['fr', null]) }),
});

const sellData = (row: CollectionRow, { random, chance }: Draw) => ({
  rowClientId: row.clientId,
  quantity: 1 + random(row.quantity),
  soldPrice: random(500) / 4,
  soldPriceCurrency: 'USD',
  soldDate: '2026-03-04',
  fees: chance(50) ? random(5) : null,
});

/** One for each command, with how often it comes; nothing when the device has nothing for it. */
const MIX: readonly [weight: number, make: (draw: Draw) => AppAction | false | '' | undefined][] = [
  [
    8,
    ({ random }) => commands.createList({ name: `List ${random(1e6)}`, description: random(2) ? 'new' : '' }),
  ],
  [
    4,
    // The whole of it in one moment, under an id that the backend doesn't know yet.
    ({ random, pictures }) =>
      commands.createList({ id: nextTempId(), name: `List ${random(1e6)}`, image: pictures.pop() }),
  ],
  [
    6,
    ({ random, pick, chance, pictures }) => {
      const list = pick(getListRecords());
      const name = chance(70) ? `Edited ${random(1e6)}` : list?.name;
      return (
        list && commands.editList({ ...list, listId: list.id, name, image: pictures.pop() ?? list.image })
      );
    },
  ],
  [2, ({ pick }) => listIds().length > 1 && commands.removeCardsFromList(pick(listIds()))],
  [3, ({ pick }) => listIds().length > 2 && commands.removeList(pick(listIds()))],
  [
    30,
    (draw) => {
      const listId = draw.pick(listIds());
      return (
        listId &&
        commands.editRows(
          listId,
          Array.from({ length: 1 + draw.random(3) }, () => newRow(draw)),
        )
      );
    },
  ],
  [
    10,
    ({ random, pick }) => {
      const listId = pick(listIds());
      return (
        listId && commands.editRows(listId, [plainRowWrite(listId, pick(ITEMS), 'n', null, null, random(6))])
      );
    },
  ],
  [
    25,
    (draw) => {
      const row = draw.pick(allRows());
      return row && commands.editRows(row.listId, [changedRow(row, draw)]);
    },
  ],
  [
    5,
    ({ random, pick, some }) =>
      listIds().length > 0 &&
      commands.bulkAddToList(pick(listIds()), some(ITEMS), ['primary'], 1 + random(3)),
  ],
  [2, ({ random, some }) => commands.bulkAddToNewList(`Bulk ${random(1e6)}`, some(ITEMS), VARIANTS, 1)],
  [4, ({ pick, some }) => listIds().length > 0 && commands.bulkRemoveFromList(pick(listIds()), some(ITEMS))],
  [
    8,
    ({ pick, some }) =>
      listIds().length > 1 && commands.bulkMoveToList(pick(listIds()), pick(listIds()), some(ITEMS)),
  ],
  [
    3,
    ({ pick, random }) =>
      listIds().length > 0 &&
      commands.addToListBulk2025(pick(listIds()), {
        one: { cardId: pick(ITEMS), variant: 'n', qty: 1 + random(3) },
        two: { cardId: pick(ITEMS), grade: PSA_9 },
      }),
  ],
  [
    8,
    (draw) => {
      const row = draw.pick(allRows());
      return row && { type: 'SELL_ROW_SAGA', data: sellData(row, draw) };
    },
  ],
  [
    4,
    ({ random, pick }) => {
      const sale = pick(getSales(null));
      return sale && { type: 'EDIT_SALE_SAGA', clientId: sale.clientId, changes: { soldPrice: random(90) } };
    },
  ],
  [
    3,
    ({ pick }) => {
      const [sale, listId] = [pick(getSales(null)), pick(listIds())];
      return sale && listId && { type: 'RETURN_SALE_SAGA', clientId: sale.clientId, listId };
    },
  ],
  [
    2,
    ({ pick }) => {
      const sale = pick(getSales(null));
      return sale && { type: 'DELETE_SALE_SAGA', clientId: sale.clientId };
    },
  ],
  [
    5,
    ({ random, pick, chance }) =>
      commands.createWatchlist({
        name: `Watch ${random(1e6)}`,
        makeDefault: chance(40),
        isPrivate: chance(30),
        ...(chance(50) && { addItemId: pick(ITEMS), notify: true }),
      }),
  ],
  [
    12,
    (draw) =>
      watchlistIds().length > 0 &&
      commands.addToWatchlist(draw.pick(watchlistIds()), draw.pick(ITEMS), true, version(draw)),
  ],
  [
    4,
    (draw) =>
      watchlistIds().length > 0 &&
      commands.addWatchlistEntries(
        draw.pick(watchlistIds()),
        draw.some(ITEMS).map((itemId) => ({ itemId, ...version(draw) })),
      ),
  ],
  [
    4,
    (draw) => {
      const id = draw.pick(watchlistIds());
      const entry = id && draw.pick(entriesOf(id));
      return entry && commands.setWatchlistEntryVersion(id, entry.clientId, version(draw));
    },
  ],
  [
    4,
    ({ pick }) => {
      const id = pick(watchlistIds());
      const entry = id && pick(entriesOf(id));
      return entry && commands.removeWatchlistEntry(id, entry.clientId, true);
    },
  ],
  [
    3,
    ({ pick }) =>
      watchlistIds().length > 0 && commands.removeFromWatchlist(pick(watchlistIds()), pick(ITEMS)),
  ],
  [
    3,
    ({ pick, some }) =>
      watchlistIds().length > 0 && commands.watchlistBulkAdd(pick(watchlistIds()), some(ITEMS)),
  ],
  [
    3,
    ({ pick, some }) =>
      watchlistIds().length > 0 && commands.watchlistBulkRemove(pick(watchlistIds()), some(ITEMS)),
  ],
  [1, ({ pick }) => watchlistIds().length > 0 && commands.clearWatchlist(pick(watchlistIds()))],
  [
    3,
    ({ pick, random }) =>
      watchlistIds().length > 0 && commands.renameWatchlist(pick(watchlistIds()), `Renamed ${random(1e6)}`),
  ],
  [
    3,
    ({ pick, chance }) =>
      watchlistIds().length > 0 && commands.setWatchlistPrivate(pick(watchlistIds()), chance(50)),
  ],
  [
    3,
    ({ pick }) => watchlistIds().length > 0 && commands.setDefaultWatchlist(pick([...watchlistIds(), null])),
  ],
  [2, ({ pick }) => watchlistIds().length > 2 && commands.deleteWatchlist(pick(watchlistIds()))],
];

const TOTAL = MIX.reduce((sum, [weight]) => sum + weight, 0);

export function anyCommand(random: Random, pictures: string[]): AppAction {
  while (true) {
    let place = random(TOTAL);
    const [, make] = MIX.find(([weight]) => (place -= weight) < 0)!;
    const command = make(drawFrom(random, pictures));
    if (command) return command as AppAction;
  }
}
