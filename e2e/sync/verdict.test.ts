// Tests that the check of the two phones finds lost changes, and reports no others.
import { expect, test } from 'vitest';
import type { State } from '../page/collector/state';
import { lostChanges, type FinishedCommand } from './verdict';

type Row = State[string];

/**
 * As `created_at` is set, the row counts as known to the backend, and an edit stands only for the
 * columns it changes. With null, other filled columns could count as sent too.
 */
const ROW: Row = { collection_id: 1, item_id: 1, variant: 'n', quantity: 5, language: null, created_at: '1' };

/** A command that changes a row which the device showed with `shown`. It lasts from `start` to the next moment. */
const done = (
  device: string,
  start: number,
  change: Row | null,
  shown: Row = {},
  rest = {},
): FinishedCommand => ({
  ...{ device, start, end: start + 1, command: { type: 'EDIT_ROWS_SAGA' } },
  notices: [],
  changes: [
    { unit: 'row a', before: { ...ROW, ...shown }, after: change && { ...ROW, ...shown, ...change } },
  ],
  ...rest,
});

/**
 * Comes first in every log. It makes "row a" a unit to be checked even if the tested command lists
 * no changes, and lets the simulation begin before the row exists.
 */
const MADE = done('A', 0, {}, {}, { changes: [{ unit: 'row a', before: null, after: ROW }] });
/**
 * A notice excuses the command, so the row may end up with or without its effect.
 */
const FAILED = { notices: ['failed'] };
/**
 * Takes off as many copies as the device showed being sold: 5 here, which leaves 1 of 6.
 */
const SOLD = { command: { type: 'SELL_ROW_SAGA' } };
const MOVED = { command: { type: 'BULK_MOVE_TO_LIST_SAGA' } };
/**
 * Only the difference to the shown quantity counts. In the case below, 5 + 1 + 2 - 1 makes 7,
 * though no device showed 7 at the end.
 */
const COUNTED = { command: { type: 'EDIT_ROWS_SAGA', rows: [{ isCountedOn: true }] } };
/**
 * Without changes, the command only has a possible side effect: a row that is in list 1 at that
 * time may stay or go.
 */
const CLEARED = { command: { type: 'REMOVE_CARDS_FROM_LIST_SAGA', listId: '1' }, changes: [] };
const FRENCH = { language: 'fr' };

// The entries of `right` and `wrong` are final rows, given by how they differ from `ROW`; null is
// a deleted row. Commands with the same start overlap, so either may come first, while one that
// starts at 20 has to follow one that ended at 11.
test.each<{ name: string; log: FinishedCommand[]; right: (Row | null)[]; wrong: (Row | null)[] }>([
  {
    name: 'an edit says nothing of what an earlier one that failed has left on the device',
    log: [done('B', 10, FRENCH, {}, FAILED), done('B', 20, { quantity: 4 }, FRENCH)],
    right: [{ quantity: 4 }, { quantity: 4, ...FRENCH }],
    wrong: [FRENCH, null],
  },
  {
    name: 'nor of what the other device has changed',
    log: [done('A', 10, FRENCH), done('B', 20, { quantity: 4 })],
    right: [{ quantity: 4, ...FRENCH }],
    wrong: [{ quantity: 4 }],
  },
  {
    name: 'of two edits the later one holds',
    log: [done('A', 10, { quantity: 3 }), done('B', 20, { quantity: 4 })],
    right: [{ quantity: 4 }],
    wrong: [{ quantity: 3 }],
  },
  {
    name: 'of two that cross either does, and what only one has changed holds in any case',
    log: [done('A', 10, { quantity: 3, variant: 'h' }), done('B', 10, { quantity: 4 })],
    right: [
      { quantity: 3, variant: 'h' },
      { quantity: 4, variant: 'h' },
    ],
    wrong: [{}, { quantity: 4 }],
  },
  {
    name: 'every "+" and "−" counts, whatever the device showed',
    log: [
      done('A', 10, { quantity: 6 }, {}, COUNTED),
      done('B', 10, { quantity: 7 }, {}, COUNTED),
      done('B', 20, { quantity: 3 }, { quantity: 4 }, COUNTED),
    ],
    right: [{ quantity: 7 }],
    wrong: [{ quantity: 6 }, { quantity: 3 }, null],
  },
  {
    name: 'sold copies come off whatever is there',
    log: [done('A', 10, { quantity: 6 }), done('B', 20, null, {}, SOLD)],
    right: [{ quantity: 1 }],
    wrong: [{ quantity: 6 }, null],
  },
  { name: 'what is removed stays away', log: [done('B', 10, null)], right: [null], wrong: [{}] },
  {
    name: 'unless it had left that list',
    log: [done('A', 10, { collection_id: 2 }, {}, MOVED), done('B', 20, null)],
    right: [{ collection_id: 2 }],
    wrong: [{}, null],
  },
  {
    name: 'a list may be emptied of what the device never saw',
    log: [done('B', 10, null, {}, CLEARED)],
    right: [null],
    wrong: [FRENCH],
  },
  {
    name: 'but not of what came later',
    log: [done('B', -10, null, {}, CLEARED)],
    right: [{}],
    wrong: [null],
  },
])('$name', ({ log, right, wrong }) => {
  // A deleted row is simply absent from the backend's state.
  const isAccepted = (end: Row | null) =>
    lostChanges([MADE, ...log], end ? { 'row a': { ...ROW, ...end } } : {}).length === 0;
  // The filter keeps the order, so this fails both if a right end is rejected and if a wrong one
  // is accepted.
  expect([...right, ...wrong].filter(isAccepted)).toEqual(right);
});
