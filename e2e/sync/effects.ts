// Predicts what a command does to a unit on the backend. That may differ from what the device showed, which didn't know
// the other device's latest changes. So a command counts only for the columns that it changes.
import { COPY, WATCHED_VERSION } from '@app/lib/userData/details';
import type { ShownChange } from '../page/collector/commandLog';
import type { State } from '../page/collector/state';
import type { FinishedCommand } from './verdict';

type Columns = State[string];

/** The columns that the commands so far have set. Null before the unit was created; a deleted one stays "gone". */
export type Fields = Columns | null | 'gone';

/** All possible states of the unit after the command; none if the backend has to refuse it. */
export type Effect = (fields: Fields) => Fields[];

/** Columns that the backend sets itself. */
const GIVEN = ['id', 'created_at', 'acquired_at', 'link_key'];

/**
 * The columns of a sale that its command sets. The backend copies the others from the sold row, and back when returned.
 */
const SOLD = ['quantity', 'sold_price', 'sold_price_currency', 'sold_date', 'fees', 'venue', 'sold_note'];
const RETURNED = ['collection_id', 'item_id', 'quantity'];

const VERSION = WATCHED_VERSION.columns;

/** Columns that every write names, and that are sent only if they change or the backend may not have the row yet. */
const ALWAYS_NAMED = ['variant', 'condition', 'quantity'];

const lives = (fields: Fields): fields is Columns => fields !== null && fields !== 'gone';

const pick = (from: Columns, names: readonly string[]): Columns =>
  Object.fromEntries(names.map((name) => [name, from[name]]));

const changedBy = ({ before, after }: ShownChange): string[] =>
  Object.keys(after!).filter((name) => !GIVEN.includes(name) && (!before || before[name] !== after![name]));

const setting =
  (columns: Columns): Effect =>
  (fields) =>
    lives(fields) ? [{ ...fields, ...columns }] : [];

/** The command's effect on the unit; null if it has none. */
export function effectOf(
  logged: FinishedCommand,
  unit: string,
  history: readonly FinishedCommand[],
): Effect | null {
  const change = logged.changes.find((change) => change.unit === unit);
  if (!change) return sideEffectOf(logged, unit);
  if (unit.startsWith('row')) return onRow(logged, change);
  const { before, after } = change;
  if (!after) return (fields) => [fields && 'gone'];
  if (!before) {
    const made = pick(after, unit.startsWith('sale') ? SOLD : changedBy(change));
    // The backend drops an entry if another one watches the same version already.
    return () => (unit.startsWith('entry') && hasTwin(change, logged, history) ? [made, null] : [made]);
  }
  const columns = pick(after, unit.startsWith('entry') ? VERSION : changedBy(change));
  // A command that makes another watchlist the default also changes the former one, which may be deleted by now.
  const isAside = columns.is_default === false;
  return (fields) => (isAside && !lives(fields) ? [fields] : setting(columns)(fields));
}

function onRow({ command }: FinishedCommand, change: ShownChange): Effect {
  const { before, after } = change;
  const isInPlace = (fields: Fields): fields is Columns =>
    lives(fields) && fields.collection_id === before?.collection_id;
  if (command.type === 'SELL_ROW_SAGA') {
    const sold = Number(before!.quantity) - Number(after?.quantity ?? 0);
    return (fields) => {
      if (!lives(fields) || Number(fields.quantity) < sold) return [];
      return [fields.quantity === sold ? 'gone' : { ...fields, quantity: Number(fields.quantity) - sold }];
    };
  }
  const counted = (fields: Columns): Fields => {
    const quantity = Number(fields.quantity) + Number(after?.quantity ?? 0) - Number(before!.quantity);
    return quantity > 0 ? { ...fields, quantity } : 'gone';
  };
  // A row is only removed from the list in which the device showed it, not after it was moved to another.
  if (!after)
    return (fields) => [!isInPlace(fields) ? fields : isCountedOn(command) ? counted(fields) : 'gone'];
  if (!before) return () => [pick(after, command.type === 'RETURN_SALE_SAGA' ? RETURNED : changedBy(change))];
  if (command.type === 'BULK_MOVE_TO_LIST_SAGA') return setting(pick(after, ['collection_id']));

  const [write = {}] = (command.rows ?? []) as object[];
  const isUnconfirmed = before.created_at === null;
  const isSent = (name: string) =>
    isUnconfirmed ? name in write || after[name] !== null : name in write && !ALWAYS_NAMED.includes(name);
  const columns = pick(after, [
    'collection_id',
    'item_id',
    ...changedBy(change),
    ...COPY.columns.filter(isSent),
  ]);
  return (fields) => {
    if (fields === null) return [columns];
    if (!isInPlace(fields)) return [];
    return [
      isCountedOn(command)
        ? counted({ ...fields, ...columns, quantity: fields.quantity })
        : { ...fields, ...columns },
    ];
  };
}

/** Whether the command adds copies or takes them away, whatever another device has made of their number. */
const isCountedOn = ({ type, rows }: FinishedCommand['command']): boolean =>
  ['BULK_ADD_TO_LIST_SAGA', 'ADD_TO_LIST_BULK_2025_SAGA'].includes(type) ||
  (rows as { isCountedOn?: boolean }[] | undefined)?.[0]?.isCountedOn === true;

function hasTwin(
  { unit, after }: ShownChange,
  { end }: FinishedCommand,
  history: readonly FinishedCommand[],
): boolean {
  const isTwin = (other: ShownChange) =>
    other.unit !== unit &&
    ['watchlist_id', 'item_id', ...VERSION].every((name) => other.after?.[name] === after![name]);
  return history.some(({ start, changes }) => start <= end && changes.some(isTwin));
}

/** The possible effect on units that the device didn't show, such as new rows in a list that is deleted. */
function sideEffectOf({ command }: FinishedCommand, unit: string): Effect | null {
  const { type, listId, watchlistId, itemId, itemIds = [itemId], cardIds, makeDefault } = command;
  const sweeping =
    (column: string, container: unknown, items?: unknown): Effect =>
    (fields) => {
      const isReached =
        lives(fields) &&
        String(fields[column]) === container &&
        (!items || (items as string[]).includes(String(fields.item_id)));
      return isReached ? [fields, 'gone'] : [fields];
    };
  switch (`${unit.split(' ')[0]} ${makeDefault ? 'SET_DEFAULT_WATCHLIST_SAGA' : type}`) {
    case 'row REMOVE_LIST_SAGA':
    case 'row REMOVE_CARDS_FROM_LIST_SAGA':
    case 'row BULK_REMOVE_FROM_LIST_SAGA':
      return sweeping('collection_id', listId, cardIds);
    case 'entry DELETE_WATCHLIST_SAGA':
    case 'entry CLEAR_WATCHLIST_SAGA':
      return sweeping('watchlist_id', watchlistId);
    case 'entry REMOVE_FROM_WATCHLIST_SAGA':
    case 'entry WATCHLIST_BULK_REMOVE_SAGA':
      return sweeping('watchlist_id', watchlistId, itemIds);
    case 'watchlist SET_DEFAULT_WATCHLIST_SAGA':
      return (fields) => [fields, ...setting({ is_default: false })(fields)];
    default:
      return null;
  }
}
